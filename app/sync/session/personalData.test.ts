/** @jest-environment node */
import { logIn, openTestServer, until } from '../testSession';

import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';
import { PreferenceStore } from '@/lib/preferenceStore';
import { E2E_PRIVATE_KEY, LEAVING_KEY } from '@/lib/storageKeys';
import { store } from '@/store';
import { setUser } from '@/store/actions/login';

import { finishLogout, forgetSession } from './forgetServer';
import { leaveServer } from './openServer';
import { giveDataTo, openDataFor } from './personalData';
import { readUserId, removeLogin, storeSession } from './storedSession';

/** As a page that is closed, or whose session the server no longer knows. */
function leave() {
  leaveServer();
  // openServer's resume takes its token from the store, so one left here would be tried on the
  // next connection. The fields are named with undefined because setUser merges into the user that
  // is there.
  store.dispatch(setUser({ id: undefined, token: undefined }));
}

const keepRoom = (url: string, id: string) => {
  const rooms = getDatabase(url).get('subscriptions');
  return saveBatch(getDatabase(url), () => [prepareCreate(rooms, id, (row) => void (row.name = id))]);
};
const hasRoom = async (url: string, id: string) =>
  (await getDatabase(url).get('subscriptions').query().fetchIds()).includes(id);

test('one person after the other finds only what is their own, and the server stays known', async () => {
  const url = await openTestServer();
  const former = await logIn(url);
  await keepRoom(url, 'kept');
  await former.database.localStorage.set('thread-draft-1', '不给别人看');
  await until(() => former.database.get('settings').query().fetchCount());
  await PreferenceStore.setStringAsync(`${url}-${E2E_PRIVATE_KEY}`, 'private');
  leave();
  // The same person goes on with it.
  await removeLogin(url);
  await logIn(url);
  // Whose the chats are is judged by the person noted for the database, not by the stored login
  // that was just removed.
  expect(await hasRoom(url, 'kept')).toBe(true);

  leave();
  await removeLogin(url);
  // Without this, database.person would still name the first user, and giveDataTo would restart
  // the app and throw Cancelled instead of letting the second one in.
  getDatabase(url).end();
  await logIn(url, 'second');
  expect(await hasRoom(url, 'kept')).toBe(false);
  expect(await getDatabase(url).localStorage.get('thread-draft-1')).toBeUndefined();
  expect(await PreferenceStore.getStringAsync(`${url}-${E2E_PRIVATE_KEY}`)).not.toBe('private');
  expect(await getDatabase(url).get('settings').query().fetchCount()).toBeGreaterThan(0);
  // What was still on its way for the former one.
  const late = saveBatch(former.database, () => [
    prepareCreate(former.database.get('rooms'), 'late', () => {}),
  ]);
  // This write goes through the database object held since the first login. It is turned down
  // although the same server's database is open again for the second user.
  await expect(late).rejects.toThrow('Cancelled');
});

test('a logout whose page was closed in the midst takes along its own login, and none since', async () => {
  const url = 'https://left.example';
  const enter = (id: string) =>
    storeSession(url, { id, username: id, token: `token of ${id}`, roles: [] } as never);
  await enter('ann');
  await PreferenceStore.setStringAsync(LEAVING_KEY, url);
  // In another page, whose connection came back meanwhile.
  await enter('ann');
  await finishLogout();
  // A login of the same id that is stored anew after LEAVING_KEY was set still counts as the one
  // that was leaving.
  expect(await readUserId(url)).toBeNull();

  await enter('ann');
  await PreferenceStore.setStringAsync(LEAVING_KEY, url);
  // The order matters: the key is set while ann's login is stored, and bob's takes its place
  // before the logout is finished. His login and the room stored after it both have to survive.
  await enter('bob');
  await keepRoom(url, 'half written');
  await finishLogout();
  expect(await readUserId(url)).toBe('bob');
  expect(await hasRoom(url, 'half written')).toBe(true);
});

test('what an earlier release stored stays with the user of its session, and no longer opens for another', async () => {
  const url = 'https://earlier.example';
  await keepRoom(url, 'old');
  // Nobody is noted for this database yet, so openDataFor names ann its owner and keeps the room.
  // For bob the noted person is ann, which differs, and replaceChats runs.
  await openDataFor(url, 'ann');
  expect(await hasRoom(url, 'old')).toBe(true);
  getDatabase(url).end();
  await openDataFor(url, 'bob');
  expect(await hasRoom(url, 'old')).toBe(false);
});

test('what was typed while there was no room to note whose it is stays for its author', async () => {
  const url = 'https://full.example';
  const ann = { id: 'ann', username: 'ann', token: 'token', roles: [] } as never;
  await storeSession(url, ann);
  const database = getDatabase(url);
  // The one failure makes openDataFor log the error and return before openFor. The message below
  // is therefore stored while the database has no person, which is the state giveDataTo has to
  // cope with.
  jest.spyOn(database, 'nameOwner').mockRejectedValueOnce(new Error('disk full'));
  await openDataFor(url, 'ann');
  await saveBatch(database, () => [
    prepareCreate(database.get('messages'), 'typed', (row) => void (row.status = MessageStatus.ERROR)),
  ]);
  await forgetSession(url);
  await giveDataTo(url, ann);
  expect(await getDatabase(url).get('messages').query().fetchIds()).toEqual(['typed']);
});
