/** @jest-environment node */
import { installTestNetwork } from '@/client/testNetwork';
import { DatabaseManager, getDatabase, type ServerRecord } from '@/database';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CURRENT_SERVER, TOKEN_KEY } from '@/lib/storageKeys';
import * as alerts from '@/platform/alert';
import { store } from '@/shell/store';
import { appInit, ROOT_INSIDE, ROOT_OUTSIDE } from '@/shell/store/actions/app';
import { deleteUser, loginRequest, logout } from '@/shell/store/actions/login';
import { selectServerRequest } from '@/shell/store/actions/server';

import { startServer, type RunningServer } from '../../../server';
import { getContext } from '../context';

jest.mock('@/platform/secretStore', () => {
  const kept = new Map<string, string>();
  return {
    secretStore: {
      get: async (key: string) => kept.get(key) ?? null,
      set: async (key: string, value: string) => void kept.set(key, value),
      remove: async (key: string) => void kept.delete(key),
    },
  };
});

installTestNetwork();
jest.setTimeout(20_000);
const showAlert = jest.spyOn(alerts, 'showAlert').mockReturnValue(0);

const servers: RunningServer[] = [];
const open = async () => {
  const server = await startServer({ control: true, tell: () => {} });
  servers.push(server);
  return server;
};
afterAll(async () => {
  getContext()?.client.disconnect();
  await Promise.all(servers.map((server) => server.stop()));
});

async function until(check: () => unknown, limit = 5000) {
  const end = Date.now() + limit;
  while (!(await check())) {
    if (Date.now() > end) throw new Error(`Waited in vain for ${check}`);
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
}
const root = () => store.getState().app.root;
const userOf = (url: string) => PreferenceStore.getStringAsync(`${TOKEN_KEY}-${url}`);

async function logIn(url: string, user = 'demo') {
  store.dispatch(selectServerRequest(url));
  await until(() => getContext()?.server === url && store.getState().server.connected);
  store.dispatch(loginRequest({ user, password: 'halvora-demo' }));
  await until(async () => root() === ROOT_INSIDE && (await userOf(url)));
}

test('a logout leaves nothing of the server, and goes on to another one with a user', async () => {
  const [first, second] = [await open(), await open()];
  await logIn(first.url);
  await logIn(second.url, 'second');

  // Also when the server can't be told.
  await fetch(`${second.url}/_control/sockets`, { method: 'POST', body: '{"action":"down"}' });
  store.dispatch(logout());
  await until(() => getContext()?.server === first.url);
  await until(() => store.getState().login.user.username === 'demo' && root() === ROOT_INSIDE);

  expect(await userOf(second.url)).toBeNull();
  const known = await DatabaseManager.servers.get<ServerRecord>('servers').query().fetch();
  expect(known.map(({ id }) => id)).toEqual([first.url]);
  expect(await getDatabase(second.url).get('settings').query().fetchCount()).toBe(0);

  store.dispatch(logout());
  await until(() => root() === ROOT_OUTSIDE);
  expect(await PreferenceStore.getStringAsync(CURRENT_SERVER)).toBeNull();
});

test('an account that the server would not delete stays logged in', async () => {
  const { url } = await open();
  await logIn(url);
  showAlert.mockClear();
  const body = JSON.stringify({
    rules: [
      { call: 'POST users.deleteOwnAccount', status: 400, body: { success: false, error: '稍后再试' } },
    ],
  });
  await fetch(`${url}/_control/rules`, { method: 'POST', body });
  const { id, token } = store.getState().login.user;
  store.dispatch(deleteUser({ token: token!, uid: id! }));
  await until(() => showAlert.mock.calls.length > 0);
  expect(root()).toBe(ROOT_INSIDE);
  expect(await userOf(url)).toBe(id);
});

test('a stored session on a server other than the built-in one is not resumed', async () => {
  store.dispatch(appInit());
  await until(() => root() === ROOT_OUTSIDE);
});
