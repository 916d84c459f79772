import { Q } from '@nozbe/watermelondb';

import { findRecord, prepareSave, type UploadRecord } from '@/database';
import { logError } from '@/lib/log';

import type { ServerContext } from '../context';

const collectionOf = ({ database }: ServerContext) => database.get('uploads');

export const findUpload = (context: ServerContext, path: string) => findRecord(collectionOf(context), path);

/** Asks the database itself, and so also what another page has written a moment ago. */
const isStored = async (context: ServerContext, path: string, ...further: Q.Where[]): Promise<boolean> =>
  (await collectionOf(context)
    .query(Q.where('id', path), ...further)
    .fetchCount()) > 0;

export const hasUpload = (context: ServerContext, path: string) => isStored(context, path);
export const hasFailed = (context: ServerContext, path: string) =>
  isStored(context, path, Q.where('error', true));

/** Writes a file's row anew, whichever room it was for before. */
export const storeUpload = (context: ServerContext, path: string, fill: (row: UploadRecord) => void) =>
  context.database.write(async () => {
    const known = await findUpload(context, path);
    await context.database.batch(prepareSave(collectionOf(context), path, known, fill));
  });

/** Never fails, and does nothing without a row: the transfer alone decides how an upload ends. */
export async function updateUpload(
  context: ServerContext,
  path: string,
  change: (row: UploadRecord) => void,
  isWanted: () => boolean = () => true,
): Promise<void> {
  try {
    await context.database.write(async () => {
      const row = await findUpload(context, path);
      if (row && isWanted()) await row.update(change);
    });
  } catch (error) {
    logError(error);
  }
}

export async function deleteUpload(context: ServerContext, path: string): Promise<void> {
  try {
    await context.database.write(async () => {
      await (await findUpload(context, path))?.destroyPermanently();
    });
  } catch (error) {
    logError(error);
  }
}
