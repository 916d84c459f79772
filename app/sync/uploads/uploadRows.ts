import { Q } from '@nozbe/watermelondb';

import { findRecord, getDatabase, prepareSave, type UploadRecord } from '@/database';
import { logError } from '@/lib/log';

import type { ServerContext } from '../context';
import type { NewFileMessage } from './transfer';

/** What the server's file has now: it outlasts the session in which an upload began, and the database of that. */
const uploadsOf = ({ server }: ServerContext) => getDatabase(server).get('uploads');

/** Asks the database itself, and so also what another page has written a moment ago. */
const isStored = async (context: ServerContext, path: string, ...further: Q.Where[]): Promise<boolean> =>
  (await uploadsOf(context)
    .query(Q.where('id', path), ...further)
    .fetchCount()) > 0;

export const hasUpload = (context: ServerContext, path: string) => isStored(context, path);
export const hasFailed = (context: ServerContext, path: string) =>
  isStored(context, path, Q.where('error', true));

/** Writes a file's row anew, whichever room it was for before. Only the session that it began in may do so. */
export const storeUpload = (
  { database }: ServerContext,
  { rid, tmid, file, description, duration }: NewFileMessage,
  error = false,
) =>
  database.write(async () => {
    const uploads = database.get('uploads');
    const { path, name, type, size } = file;
    const known = await findRecord(uploads, path);
    await database.batch(
      prepareSave(uploads, path, known, (row) => {
        row.subscription.id = rid;
        Object.assign(row, { path, name, type, size, store: 'Uploads', progress: 0, error });
        Object.assign(row, {
          description: description || null,
          tmid: tmid || null,
          duration: duration || null,
        });
      }),
    );
  });

/** The end of a session calls off what waits to be written when it empties the database, and again when it ends that. */
const ATTEMPTS = 3;

/** Never fails, and does nothing without a row: the transfer alone decides how an upload ends. Answers whether it is done. */
async function write(
  context: ServerContext,
  path: string,
  act: (row: UploadRecord) => Promise<unknown> | false,
): Promise<boolean> {
  for (let attempt = 1; ; attempt++) {
    const uploads = uploadsOf(context);
    try {
      await uploads.database.write(async () => {
        const row = await findRecord(uploads, path);
        if (row) await act(row);
      });
      return true;
    } catch (error) {
      if (attempt < ATTEMPTS) continue;
      logError(error);
      return false;
    }
  }
}

export const updateUpload = (
  context: ServerContext,
  path: string,
  change: (row: UploadRecord) => void,
  isWanted: () => boolean = () => true,
) => write(context, path, (row) => isWanted() && row.update(change));

export const deleteUpload = (context: ServerContext, path: string) =>
  write(context, path, (row) => row.destroyPermanently());
