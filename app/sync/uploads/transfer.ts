import { Cancelled } from '@/lib/cancelled';
import { oneFor } from '@/lib/oneFor';
import { takeTurns } from '@/lib/turns';
import { networkFailure, Unanswered } from '@/platform/failure';
import { files } from '@/platform/files';
import { type KeptFile, type RunningUpload, UNKNOWN_TYPE } from '@/platform/files.types';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import { isCurrent, type ServerContext } from '../context';
import { isMessage } from '../messages/buildMessage';
import type { MessagePayload } from '../messages/types';

export type NewFileMessage = {
  rid: string;
  /** Id of the thread that the file is sent to. */
  tmid?: string | null;
  file: Pick<KeptFile, 'path' | 'name' | 'type' | 'size'>;
  description?: string | null;
  /** Of a voice message, in seconds. */
  duration?: number | null;
};

/**
 * `done` answers the message that the server wrote, if it tells it. It rejects when the server refuses the file, when it
 * can't be reached, and when the transfer was cancelled.
 */
export type Transfer = { done: Promise<MessagePayload | undefined>; cancel(): void };

export function loginHeaders(context: ServerContext): Record<string, string> {
  const { id, token } = getUserSelector(store.getState());
  // After a switch the store holds another server's login.
  if (!isCurrent(context) || !id || !token) throw new Error('Nobody is logged in');
  return { 'X-Auth-Token': token, 'X-User-Id': id };
}

type Answer = { success?: unknown; message?: unknown };

/** What the server says of a file that it took. Not all say that it was a success. */
function readConfirmation(status: number, body: string): Answer {
  const isRefused = status < 200 || status >= 400;
  let answer: Answer;
  try {
    answer = Object(JSON.parse(body));
  } catch (error) {
    // A network that wants a login of its own answers in the server's place, with a page and a status of success.
    if (!isRefused) throw networkFailure(error);
    answer = {};
  }
  if (isRefused || answer.success === false) throw new Refusal({ status, data: answer });
  return answer;
}

/**
 * There are few connections to a server, and files that took them all would keep out whatever else is said or read. Who
 * speaks doesn't wait for them either.
 */
const turnsOf = oneFor((_: ServerContext) => ({
  file: takeTurns(files.uploadsAtOnce),
  voice: takeTurns(files.uploadsAtOnce),
}));

/** A recording made here is described by its length alone. */
export const isVoice = (type: string | null, description?: string | null) =>
  !!type?.startsWith('audio/') && /^\d+$/.test(description ?? '');

/** Hands a kept file to the server, which writes the message, once those before it are done with. */
export function startTransfer(
  context: ServerContext,
  message: NewFileMessage,
  headers: Record<string, string>,
  /** Told how much is sent, in whole per cent. */
  onProgress: (percent: number) => void,
): Transfer {
  const { rid, tmid, file, description, duration } = message;
  const url = `${context.server}/api/v1/rooms.upload/${encodeURIComponent(rid)}`;
  const turn = turnsOf(context)[isVoice(file.type, description) ? 'voice' : 'file']();
  let upload: RunningUpload | undefined;
  let isCancelled = false;

  async function run() {
    await turn.due;
    if (isCancelled) throw new Cancelled();
    upload = files.upload({
      url,
      headers: { ...context.client.headersFor(url), ...headers },
      path: file.path,
      type: file.type || UNKNOWN_TYPE,
      fields: {
        ...(description && { description }),
        ...(duration && { duration: String(duration) }),
        ...(tmid && { tmid }),
      },
      onProgress: (sent, total) =>
        onProgress(total > 0 ? Math.min(100, Math.floor((sent / total) * 100)) : 0),
    });
    const { status, body } = await upload.done.catch((error) => {
      throw new Unanswered(String(error));
    });
    const { message: written } = readConfirmation(status, body);
    return isMessage(written) ? written : undefined;
  }

  return {
    done: run().finally(turn.end),
    cancel() {
      isCancelled = true;
      if (upload) upload.cancel();
      else turn.end();
    },
  };
}
