import { Q } from '@nozbe/watermelondb';

import { findRecord, getDatabase, prepareSave, type SubscriptionRecord, type UploadRecord } from '@/database';
import { logError } from '@/lib/log';
import { getRoomTitle } from '@/lib/rooms';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import type { ServerContext } from '../context';
import { getNews } from '../messages/MessageNews';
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

export const findFailed = (context: ServerContext, rid: string) =>
  uploadsOf(context).query(Q.where('rid', rid), Q.where('error', true)).fetch();

/** By the server's clock. What has arrived before, it has dated as well, and more precisely. */
export const serverTime = (context: ServerContext) =>
  new Date(Math.max(context.client.serverTime(), getNews(context).latest));

const titleOf = (room: SubscriptionRecord) => {
  const state = store.getState();
  return getRoomTitle(room, state.settings, getUserSelector(state).username);
};

/**
 * Writes a file's row anew, whichever room it was for before. Only the session that it began in may do so. Answers whether
 * the file was on its way to this room before.
 */
export const storeUpload = (
  context: ServerContext,
  { rid, tmid, file, description, duration }: NewFileMessage,
  error = false,
) =>
  context.database.write(async () => {
    const { database } = context;
    const uploads = database.get('uploads');
    const { path, name, type, size } = file;
    const known = await findRecord(uploads, path);
    const isRepeated = known?.subscription.id === rid;
    const room = await findRecord(database.get('subscriptions'), rid);
    await database.batch(
      prepareSave(uploads, path, known, (row) => {
        if (!isRepeated) Object.assign(row, { begunAt: serverTime(context), notAs: null });
        row.subscription.id = rid;
        if (room) row.roomName = titleOf(room);
        Object.assign(row, { path, name, type, size, store: 'Uploads', progress: 0, error, refusal: null });
        Object.assign(row, {
          description: description || null,
          tmid: tmid || null,
          duration: duration || null,
        });
      }),
    );
    return isRepeated;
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

/**
 * Takes away the row of an upload that has become one of these files of the server's, if any of them is not another's. The
 * same file may have been sent twice, and each has to arrive.
 */
export async function settleUpload(context: ServerContext, path: string, found: string[]): Promise<boolean> {
  let isSettled = false;
  await write(context, path, async (row) => {
    const file = found.find((id) => !row.notAs?.includes(id));
    if (!file) return;
    const alike = [
      Q.where('rid', row.subscription.id),
      Q.where('name', row.name),
      Q.where('id', Q.notEq(path)),
    ];
    const others = await uploadsOf(context)
      .query(...alike)
      .fetch();
    await row.database.batch(
      row.prepareDestroyPermanently(),
      ...others.map((other) =>
        other.prepareUpdate(() => void (other.notAs = [...(other.notAs ?? []), file])),
      ),
    );
    isSettled = true;
  });
  return isSettled;
}
