/** @jest-environment node */
import { act, calm, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { store } from '@/store';

import { type ServerContext, setContext } from '../context';
import { collectPresence, getUserPresence } from './presence';

/**
 * Presence goes by id, while the tests name people by username.
 */
const idOf = async (url: string, username: string) => {
  const { user } = (await act(url, 'admin', 'GET users.info', { username })) as { user: { _id: string } };
  return user._id;
};

test('people who appear together are asked for in one call, and again after a failure', async () => {
  const url = await openTestServer();
  const { database } = await logIn(url);
  const calls = () => getCalls(url, 'GET users.presence');
  const own = store.getState().login.user.id!;
  // The question that comes with the login has to be answered first, or it would mix with the
  // calls counted below.
  await until(async () => (await calls()).length && store.getState().activeUsers[own]?.status === 'online');

  const ids = await Promise.all(['second', 'admin', 'agent'].map((username) => idOf(url, username)));
  await disturb(url, { call: 'GET users.presence', status: 500 });
  // All three are wanted before the timer of two seconds runs out, so they share one call.
  ids.forEach(getUserPresence);
  await until(async () => (await calls()).length === 2);
  // The failure puts the three back among the wanted, so the next call holds their ids and then
  // this one.
  getUserPresence('nobody');
  await until(() => store.getState().activeUsers.nobody);
  // The first call, made with the login, is left out of the comparison.
  expect((await calls()).slice(1)).toEqual([{ ids: ids.join(',') }, { ids: [...ids, 'nobody'].join(',') }]);
  expect(ids.map((id) => store.getState().activeUsers[id]?.status)).not.toContain(undefined);
  // Whoever is asked for and missing in the answer counts as offline.
  expect(store.getState().activeUsers.nobody?.status).toBe('offline');
  await until(async () => (await database.get('users').query().fetchCount()) === 4);
  expect((await database.get('users').find(ids[0]!)).username).toBe('second');
});

test('however many are wanted, none of them is left out', async () => {
  const url = await openTestServer();
  await logIn(url);
  // With 300 asked for at once, 1000 ids take four calls: three full ones and one of 100. Each
  // call that leaves somebody over starts the timer for the next.
  const ids = Array.from({ length: 1000 }, (_, index) => `${index}`.padStart(17, 'x'));
  ids.forEach(getUserPresence);
  await until(() => ids.every((id) => store.getState().activeUsers[id]));
});

test('a late answer says nothing of who has changed since', async () => {
  const url = await openTestServer();
  await logIn(url);
  const id = await idOf(url, 'second');
  const users = [{ _id: id, username: 'second', status: 'online' }];
  // The four are permissions-changed, user-status, updateAvatar and Users:NameChanged. Before they
  // are made, the change of status below could go untold.
  await until(async () => (await getCalls(url, 'sub stream-notify-logged')).length === 4);
  await until(async () => (await getCalls(url, 'GET users.presence')).length);
  // Holds back an answer that says online until well after the user has turned busy.
  await disturb(url, { call: 'GET users.presence', body: { success: true, users }, delay: 60_000 });
  getUserPresence(id);
  await until(async () => (await getCalls(url, 'GET users.presence')).length === 2);
  await act(url, 'second', 'POST users.setStatus', { status: 'busy', message: '' });
  // The news also marks this id for the answer under way, which then leaves the user out.
  await until(() => store.getState().activeUsers[id]?.status === 'busy');
  await calm(url);
  // An answer that is rightly ignored leaves nothing to wait for, so it gets a fixed half second
  // to arrive.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(store.getState().activeUsers[id]?.status).toBe('busy');
});

test('changes are followed even while the first answer is slow', async () => {
  const url = await openTestServer();
  await disturb(url, { call: 'GET users.presence', delay: 60_000 });
  await logIn(url);
  // The count would stay below four if subscribing waited for the presence, which is held back for
  // a minute.
  await until(async () => (await getCalls(url, 'sub stream-notify-logged')).length === 4);
  await act(url, 'demo', 'POST users.setStatus', { status: 'busy', message: '开会' });
  await until(() => store.getState().login.user.statusText === '开会');
  expect(store.getState().login.user.status).toBe('busy');
});

test('the first to change shows at once, those soon after show together', () => {
  jest.useFakeTimers();
  // An empty object will do, as it only has to be the key of its batches and the current context.
  const context = {} as ServerContext;
  setContext(context);
  const shown = () => ['a', 'b', 'c'].filter((id) => store.getState().activeUsers[id]);
  // The first call finds no timer, shows its user and starts one. The other two find it running
  // and leave their news for it.
  for (const id of ['a', 'b', 'c']) collectPresence(context, id, { status: 'busy' });
  expect(shown()).toEqual(['a']);
  // Exactly the interval between two showings, so the timer fires once and shows both who waited.
  jest.advanceTimersByTime(1000);
  expect(shown()).toEqual(['a', 'b', 'c']);
  setContext(undefined);
  jest.useRealTimers();
});
