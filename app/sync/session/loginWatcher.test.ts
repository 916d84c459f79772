/** @jest-environment node */
import { getCalls, logIn, openTestServer, takeCalls, until } from '../testSession';

import { DatabaseManager } from '@/database';
import * as alerts from '@/platform/alert';
import { store } from '@/store';
import { appStart, ROOT_OUTSIDE } from '@/store/actions/app';
import { loginRequest } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';

import { getContext } from '../context';
import { forgetSession } from './forgetServer';
import * as storedSession from './storedSession';
import { giveUpLogin, logIn as enter, wantLogin } from './wantedLogin';

const showAlert = jest.spyOn(alerts, 'showAlert').mockReturnValue(0);

/** At the form, after a session that the server has ended. */
async function comeBack(url: string) {
  await logIn(url);
  await forgetSession(url);
  store.dispatch(appStart({ root: ROOT_OUTSIDE }));
  store.dispatch(selectServerRequest(url));
  await until(() => getContext()?.server === url && store.getState().server.connected);
  await takeCalls(url);
  showAlert.mockClear();
}

test('a login that a full device can’t keep is told, lets nobody in and ends its session', async () => {
  const url = await openTestServer();
  await comeBack(url);
  const write = jest.spyOn(DatabaseManager.servers, 'write').mockRejectedValue(new Error('disk full'));
  enter(wantLogin(), loginRequest({ user: 'demo', password: 'halvora-demo' }));
  await until(() => showAlert.mock.calls.length);
  await until(async () => (await getCalls(url, 'POST logout')).length);
  const { app, login } = store.getState();
  expect([app.root, login.isAuthenticated, login.user.id]).toEqual([ROOT_OUTSIDE, false, undefined]);
  expect(await getCalls(url, 'GET subscriptions.get')).toEqual([]);
  write.mockRestore();
  await logIn(url);
});

test('who turns back while their login is being stored is let in neither now nor by the next start', async () => {
  const url = await openTestServer();
  await comeBack(url);
  const { storeSession, readUserId } = storedSession;
  const storing = jest.spyOn(storedSession, 'storeSession').mockImplementationOnce(async (...session) => {
    await storeSession(...session);
    giveUpLogin();
  });
  enter(wantLogin(), loginRequest({ user: 'demo', password: 'halvora-demo' }));
  await until(async () => (await getCalls(url, 'POST logout')).length);
  await until(async () => !(await readUserId(url)));
  expect([storing.mock.calls.length, store.getState().login.isAuthenticated]).toEqual([1, false]);
});
