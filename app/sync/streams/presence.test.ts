/** @jest-environment node */
import { act, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { store } from '@/store';

import { type ServerContext, setContext } from '../context';
import { collectPresence, getUserPresence } from './presence';

const idOf = async (url: string, username: string) => {
  const { user } = (await act(url, 'admin', 'GET users.info', { username })) as { user: { _id: string } };
  return user._id;
};

test('people who appear together are asked for in one call, and again after a failure', async () => {
  const url = await openTestServer();
  const { database } = await logIn(url);
  const calls = () => getCalls(url, 'GET users.presence');
  const own = store.getState().login.user.id!;
  await until(async () => (await calls()).length && store.getState().activeUsers[own]?.status === 'online');

  const ids = await Promise.all(['second', 'admin', 'agent'].map((username) => idOf(url, username)));
  await disturb(url, { call: 'GET users.presence', status: 500 });
  ids.forEach(getUserPresence);
  await until(async () => (await calls()).length === 2);
  expect((await calls())[1]).toEqual({ ids: ids.join(',') });

  getUserPresence('nobody');
  await until(() => store.getState().activeUsers.nobody);
  expect((await calls())[2]).toEqual({ ids: [...ids, 'nobody'].join(',') });
  expect(ids.map((id) => store.getState().activeUsers[id]?.status)).not.toContain(undefined);
  expect(store.getState().activeUsers.nobody?.status).toBe('offline');
  await until(async () => (await database.get('users').query().fetchCount()) === 4);
  expect((await database.get('users').find(ids[0]!)).username).toBe('second');
});

test('changes are followed even while the first answer is slow', async () => {
  const url = await openTestServer();
  await disturb(url, { call: 'GET users.presence', delay: 60_000 });
  await logIn(url);
  await until(async () => (await getCalls(url, 'sub stream-notify-logged')).length === 4);
  await act(url, 'demo', 'POST users.setStatus', { status: 'busy', message: '开会' });
  await until(() => store.getState().login.user.statusText === '开会');
  expect(store.getState().login.user.status).toBe('busy');
});

test('the first to change shows at once, those soon after show together', () => {
  jest.useFakeTimers();
  const context = {} as ServerContext;
  setContext(context);
  const shown = () => ['a', 'b', 'c'].filter((id) => store.getState().activeUsers[id]);
  for (const id of ['a', 'b', 'c']) collectPresence(context, id, { status: 'busy' });
  expect(shown()).toEqual(['a']);
  jest.advanceTimersByTime(1000);
  expect(shown()).toEqual(['a', 'b', 'c']);
  setContext(undefined);
  jest.useRealTimers();
});
