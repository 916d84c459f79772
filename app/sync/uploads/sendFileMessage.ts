import type { UploadRecord } from '@/database';
import { logError } from '@/lib/log';
import { id, isRecord } from '@/lib/shapes';
import { Unanswered } from '@/platform/failure';
import { files } from '@/platform/files';
import { runInOnePage } from '@/platform/onePage';

import { Refusal } from '@/platform/refusal';

import { isCurrent, type ServerContext } from '../context';
import { endNote, findNotes, noteInstantly } from '../messages/instantNotes';
import { storeMessages } from '../messages/storeMessages';
import { untilAnswered } from '../untilAnswered';
import { findArrived } from './findArrived';
import { makeProgressWriter } from './progressWriter';
import { loginHeaders, type NewFileMessage, startTransfer, type Transfer } from './transfer';
import {
  deleteUpload,
  findFailed,
  hasFailed,
  hasUpload,
  settleUpload,
  storeUpload,
  updateUpload,
} from './uploadRows';
import { watchAbsence } from './watchAbsence';

export type UploadOutcome = 'sent' | 'failed' | 'cancelled';

type Upload = { task?: Transfer; isRunning: boolean; isCancelled: boolean };

/** Under which a file is noted until it has its row. */
const NOTES = 'file-';

/** The upload last started for each path, also after its end. A cancelled one is forgotten. */
const uploadQueue = new Map<string, Upload>();

/** Whether this page has uploaded a file: another one is a leftover of an earlier run, or another page's. */
export const isUploadActive = (path: string): boolean => uploadQueue.has(path);

/** Whether this page is at it now. */
export const isUploading = (path: string): boolean => !!uploadQueue.get(path)?.isRunning;

/** Those that wait for their turn go on with the one that moves: timers stand still in a window that the user has left. */
const underWay = new Set<() => void>();

async function transfer(
  context: ServerContext,
  message: NewFileMessage,
  headers: Record<string, string>,
  upload: Upload,
  goesOn: () => void,
) {
  const progress = makeProgressWriter(context, message.file.path);
  underWay.add(goesOn);
  try {
    upload.task = startTransfer(context, message, headers, (percent) => {
      underWay.forEach((tell) => tell());
      progress.report(percent);
    });
    return await upload.task.done;
  } finally {
    underWay.delete(goesOn);
    progress.stop();
  }
}

/**
 * Uploads a kept file, which makes the server write the message. Until it is sent it has a row in the uploads table,
 * which shows its progress or failure. Rejects only when it could not be stored, and then it was not sent.
 */
export async function sendFileMessage(
  context: ServerContext,
  message: NewFileMessage,
): Promise<UploadOutcome> {
  const { path } = message.file;
  const headers = loginHeaders(context);
  const upload: Upload = { isRunning: true, isCancelled: false };
  uploadQueue.set(path, upload);
  noteInstantly(context, NOTES + path, message);
  try {
    return await runInOnePage(path, (goesOn) => send(context, message, headers, upload, goesOn));
  } finally {
    upload.isRunning = false;
  }
}

async function send(
  context: ServerContext,
  message: NewFileMessage,
  headers: Record<string, string>,
  upload: Upload,
  goesOn: () => void,
  isLastAttempt = false,
): Promise<UploadOutcome> {
  const { rid, file } = message;
  const { path } = file;
  const isLatest = () => uploadQueue.get(path) === upload;

  const isRepeated = await storeUpload(context, message).finally(() => endNote(context, NOTES + path));

  const absence = watchAbsence();
  try {
    // It may have arrived without an answer.
    if (isRepeated && (await endIfArrived(context, path))) return 'sent';
    if (upload.isCancelled) {
      await deleteUpload(context, path);
      return 'cancelled';
    }
    const written = await transfer(context, message, headers, upload, goesOn);
    // Live news of it comes later, and until then nothing would stand in the row's place.
    if (written) await storeMessages(context, rid, { update: [written] }).catch(logError);
    if (isLatest()) {
      const fileId = isRecord(written?.file) && id(written.file._id);
      if (!fileId || !(await settleUpload(context, path, [fileId]))) await deleteUpload(context, path);
      // Whatever became of the row: without the file it can't be sent twice.
      await files.remove(path).catch(logError);
    }
    return 'sent';
  } catch (error) {
    if (upload.isCancelled) return 'cancelled';
    logError(error);
    // A phone breaks off what is under way while its user is in another app, and may need a moment to find the network again.
    if (!isLastAttempt && error instanceof Unanswered && (await absence.hasEnded())) {
      await untilAnswered(context, `arrived-${path}`, () => findArrived(context, path)).catch(logError);
      if (isLatest() && isCurrent(context)) return send(context, message, headers, upload, goesOn, true);
    }
    if (upload.isCancelled) return 'cancelled';
    const refusal = error instanceof Refusal ? { status: error.status, data: error.told } : null;
    if (isLatest()) await updateUpload(context, path, (row) => Object.assign(row, { error: true, refusal }));
    return 'failed';
  } finally {
    absence.stop();
  }
}

/** Ends an upload whose file the server has, although it never said so to this page. */
async function endIfArrived(context: ServerContext, path: string): Promise<boolean> {
  if (!(await settleUpload(context, path, await findArrived(context, path)))) return false;
  await files.remove(path).catch(logError);
  return true;
}

/** Gives a file its row, as failed, that a page which ended had no time to store. */
export async function storeNotedFiles(context: ServerContext): Promise<void> {
  const find = (beginning = '') => findNotes<NewFileMessage>(context, NOTES + beginning);
  const store = (message: NewFileMessage) =>
    runInOnePage(message.file.path, async () => {
      const { path } = message.file;
      // Its own page may have been at it until now, or have ended just after.
      if (!find(path).length) return;
      if (!(await hasUpload(context, path))) await storeUpload(context, message, true);
      endNote(context, NOTES + path);
    });
  await Promise.all(find().map(store));
}

/**
 * Notes that an upload that this page isn't at has failed, unless it arrives after all: another page, such as the share
 * window, may still be at it. Answers whether this has found that it arrived.
 */
export const failUnlessSent = (context: ServerContext, { id: path }: { id: string }): Promise<boolean> =>
  runInOnePage(path, async () => {
    // The other page's success may not have reached the records here yet.
    if (!(await hasUpload(context, path))) return false;
    if (await endIfArrived(context, path).catch(logError)) return true;
    await updateUpload(context, path, (row) => void (row.error = true));
    return false;
  });

/** Takes away what is shown as failed in a room and has arrived after all, such as when there was no line to ask. */
export async function endArrived(context: ServerContext, rid: string): Promise<void> {
  for (const { id: path } of await findFailed(context, rid)) {
    await runInOnePage(path, async () => {
      if (await hasFailed(context, path)) await endIfArrived(context, path);
    });
  }
}

/** Sends a failed upload again, to the same thread. Once is enough, however often it is asked for. */
export async function retryUpload(
  context: ServerContext,
  row: UploadRecord,
): Promise<UploadOutcome | undefined> {
  const { path, name, type, size, description, tmid, duration } = row;
  // Another page may have sent it since, or be at it, and this one not know yet.
  if (!path || !(await hasFailed(context, path))) return undefined;
  if (isUploading(path)) return undefined;
  const file = { path, name: name ?? '', type: type ?? '', size };
  return sendFileMessage(context, { rid: row.subscription.id!, tmid, file, description, duration });
}

/** Breaks off the upload of a file, if this page has one. */
export function stopUpload(path: string) {
  const upload = uploadQueue.get(path);
  if (!upload) return;
  upload.isCancelled = true;
  uploadQueue.delete(path);
  try {
    upload.task?.cancel();
  } catch (error) {
    logError(error);
  }
}

/** Takes an upload away, with its file, also one that is just being sent again. Never fails. */
export async function removeUpload(context: ServerContext, { id: path }: { id: string }): Promise<void> {
  stopUpload(path);
  // Should the page end in between, a row without its file could never be sent.
  if (await deleteUpload(context, path)) await files.remove(path).catch(logError);
}

/** Stops an upload and leaves nothing of it. Does nothing for one of an earlier run. Never fails. */
export async function cancelUpload(context: ServerContext, row: { id: string }): Promise<void> {
  if (isUploadActive(row.id)) await removeUpload(context, row);
}
