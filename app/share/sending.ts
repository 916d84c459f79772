import { AppEventEmitter, type AppEvents } from '@/lib/appEvents';
import { logError } from '@/lib/log';
import type { KeptFile } from '@/platform/files.types';
import type { FileToSend } from '@/screens/share/ShareFiles';
import type { ServerContext } from '@/sync/context';
import { deleteLocalMessage } from '@/sync/messages/deleteLocalMessage';
import { getMessageById } from '@/sync/messages/lookups';
import { resendMessage, sendMessage } from '@/sync/messages/sendMessage';
import { sendFileMessage } from '@/sync/uploads';

/**
 * Uploads all. Once each has come to its end, it answers what did not arrive: what its room keeps and offers to send again,
 * and what could not even be stored there.
 */
export async function sendFiles(context: ServerContext, rid: string, given: FileToSend[]) {
  const failed: KeptFile[] = [];
  const unstored: KeptFile[] = [];
  const send = async (each: FileToSend) => {
    try {
      if ((await sendFileMessage(context, { rid, ...each })) === 'failed') failed.push(each.file);
    } catch (error) {
      logError(error);
      unstored.push(each.file);
    }
  };
  await Promise.all(given.map(send));
  return { failed, unstored };
}

/** What has kept a message from being sent meanwhile. In the share window there is one at a time. */
async function withReason(send: () => Promise<boolean>) {
  let reason: unknown;
  const note = ({ error }: AppEvents['NOT_SENT']) => (reason = error);
  AppEventEmitter.on('NOT_SENT', note);
  try {
    return { isSent: await send(), reason };
  } finally {
    AppEventEmitter.off('NOT_SENT', note);
  }
}

/**
 * Sends a text that can be sent again, changed or not and to whichever room, until it has arrived. Rejects where it could not be
 * stored.
 */
export function makeTextSender() {
  let failed: { context: ServerContext; rid: string; id: string; msg: string } | undefined;

  const send = async (context: ServerContext, rid: string, msg: string): Promise<boolean> => {
    const isSame = failed?.msg === msg && failed.rid === rid && failed.context.server === context.server;
    // The server may have it after all, and knows it by its id. In its room it can be deleted meanwhile.
    if (failed && isSame && (await getMessageById(context, failed.id))) return resendMessage(context, failed);
    if (failed) await deleteLocalMessage(failed.context, failed).catch(logError);
    failed = undefined;
    let id = '';
    const isSent = await sendMessage(context, { rid, msg }, ([row]) => {
      id = row!.id;
    });
    if (!isSent) failed = { context, rid, id, msg };
    return isSent;
  };
  return (...text: Parameters<typeof send>) => withReason(() => send(...text));
}
