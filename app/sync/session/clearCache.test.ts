/** @jest-environment node */
import { logIn, openTestServer, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { DatabaseManager, findRecord, getDatabase, prepareCreate, saveBatch } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';
import * as alerts from '@/platform/alert';
import { store } from '@/store';
import { ROOT_INSIDE, ROOT_LOADING } from '@/store/actions/app';

import { clearLocalData } from './clearCache';
import { findServerRecord } from './storedSession';

const showAlert = jest.spyOn(alerts, 'showAlert').mockReturnValue(0);
/**
 * The root alone would not do: the session has to be logged in again as well.
 */
const isInside = () => store.getState().app.root === ROOT_INSIDE && store.getState().login.isAuthenticated;

/**
 * Leaves two marks of the time before: a role "old" that the server does not know, and a last load
 * at 1 ms after the epoch. Whether they are still there tells if the clearing took place.
 */
async function prepare() {
  const url = await openTestServer();
  await logIn(url);
  const database = getDatabase(url);
  await until(async () => await database.get('permissions').query().fetchCount());
  const record = (await findServerRecord(url))!;
  await saveBatch(DatabaseManager.servers, () => [
    record.prepareUpdate((row) => void (row.roomsUpdatedAt = new Date(1))),
  ]);
  await saveBatch(database, () => [database.get('roles').prepareCreate((row) => void (row._raw.id = 'old'))]);
  return {
    database,
    hasOld: async () => (await database.get('roles').query().fetchIds()).includes('old'),
    record,
  };
}

test('the cache is emptied and filled anew, in the same session, and nothing typed is lost', async () => {
  const { database, hasOld, record } = await prepare();
  await until(async () => await database.get('subscriptions').query().fetchCount());
  const [room] = await database.get('subscriptions').query().fetch();
  const keep = (id: string, status: MessageStatus) =>
    prepareCreate(database.get('messages'), id, (row) => Object.assign(row, { status }));
  // One record for each rule of emptyCache: a room with a draft stays but counts as new, a failed
  // message stays, a sent one goes because the server has it, and a draft in the rooms table stays
  // too.
  await saveBatch(database, () => [
    room!.prepareUpdate((row) => Object.assign(row, { draftMessage: '写了一半', lastOpen: new Date() })),
    keep('failed', MessageStatus.ERROR),
    keep('sent', MessageStatus.SENT),
    prepareCreate(database.get('rooms'), 'left', (row) => void (row.draftMessage = '被移除了')),
  ]);
  await database.localStorage.set('thread-draft-1', '答了一半');
  const { token } = store.getState().login.user;
  // The device has no room for a second write, or the app ends before it.
  const writeMore = jest.spyOn(database, 'batch').mockRejectedValue(new Error('disk full'));
  // Not awaited yet, because the notice has to stand before the first asynchronous step of
  // clearLocalData.
  const cleared = clearLocalData();
  expect(store.getState().app.root).toBe(ROOT_LOADING);
  await cleared;
  // The reload that clearLocalData has just asked for has to store its records, so batch must work
  // again from here.
  writeMore.mockRestore();
  expect(await hasOld()).toBe(false);
  // The clearing sets null, but the reload may already have written a new time. Hence the check is
  // that the old value is gone, not that none is there.
  expect(record.roomsUpdatedAt?.getTime()).not.toBe(1);
  expect(await database.get('messages').query().fetchIds()).toEqual(['failed']);
  const isAsBefore = Q.where('draft_message', '写了一半');
  const [again] = await database.get('subscriptions').query(isAsBefore).fetch();
  expect(again).toMatchObject({ id: room!.id, lastOpen: null });
  expect(await database.localStorage.get('thread-draft-1')).toBe('答了一半');
  expect((await findRecord(database.get('rooms'), 'left'))?.draftMessage).toBe('被移除了');
  await until(isInside);
  await until(async () => await database.get('permissions').query().fetchCount());
  expect(store.getState().login.user.token).toBe(token);
});

// clearCache resets the time before it empties anything, so a failure there stops it with the
// records untouched. The server is selected again all the same, which brings the user back inside.
test('without a reset of the time of the last load nothing is emptied', async () => {
  const { hasOld } = await prepare();
  const write = jest.spyOn(DatabaseManager.servers, 'write').mockRejectedValue(new Error('disk full'));
  // The spy is shared by the whole file, and the count below must start at 0.
  showAlert.mockClear();
  await clearLocalData();
  write.mockRestore();
  expect(showAlert).toHaveBeenCalledTimes(1);
  expect(await hasOld()).toBe(true);
  await until(isInside);
});
