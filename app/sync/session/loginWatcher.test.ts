/** @jest-environment node */
import { calm, disturb, getCalls, logIn, LOGGED_OUT, openTestServer, takeCalls, until } from '../testSession';

import { DatabaseManager } from '@/database';
import { pause } from '@/lib/pause';
import * as alerts from '@/platform/alert';
import { store } from '@/store';
import { appStart, ROOT_OUTSIDE } from '@/store/actions/app';
import { loginRequest } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';
import type { User } from '@/store/types';

import { getContext } from '../context';
import * as catchingUp from './catchUp';
import { forgetSession } from './forgetServer';
import { leaveServer } from './openServer';
import * as storedSession from './storedSession';
import { giveUpLogin, logIn as enter, wantLogin } from './wantedLogin';

/**
 * Mocked so that alerts can be counted. comeBack clears the count, which leaves only those of the
 * login under test.
 */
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
  // The login gets as far as being stored and fails there. welcome then gives it up at the server,
  // hence the logout awaited below, and throws on, so that loginFailure follows instead of
  // loginSuccess.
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
  // Taken before the spy is set, so that the mock calls the real function and not itself.
  const { storeSession, readUserId } = storedSession;
  const storing = jest.spyOn(storedSession, 'storeSession').mockImplementationOnce(async (...session) => {
    await storeSession(...session);
    // The login is on the device by now, but keepLogin hasn't looked at its wish yet. It finds it
    // aborted and has to remove what it has just stored.
    giveUpLogin();
  });
  enter(wantLogin(), loginRequest({ user: 'demo', password: 'halvora-demo' }));
  await until(async () => (await getCalls(url, 'POST logout')).length);
  await until(async () => !(await readUserId(url)));
  expect([storing.mock.calls.length, store.getState().login.isAuthenticated]).toEqual([1, false]);
});

// With undefined the other page only logs out, with 'second' it lets in another user too. Either
// way readUserId no longer gives the resumed user's id, so enter must skip storeSession, and null
// or 'second' stays.
test.each([undefined, 'second'])(
  'a session that goes on takes no place in the store after another page has logged out and let in %s',
  async (next) => {
    const url = await openTestServer();
    await logIn(url);
    const { readUserId, removeLogin, storeSession } = storedSession;
    leaveServer();
    await disturb(url, { call: 'POST login', delay: 60_000 });
    await takeCalls(url);
    store.dispatch(selectServerRequest(url));
    await until(async () => (await getCalls(url, 'POST login')).length);
    await removeLogin(url);
    if (next) await storeSession(url, { id: next, token: 'theirs' } as User);
    const entering = jest.spyOn(catchingUp, 'catchUp');
    await calm(url);
    await until(() => entering.mock.calls.length);
    // A write that must not happen can't be waited for. enter reads the stored id only after
    // calling catchUp, so a wrong write needs this time to show.
    await pause(500);
    expect(await readUserId(url)).toBe(next ?? null);
  },
);

test('the form of another server is free, though the former one refuses the session as its user leaves', async () => {
  const [former, next] = [await openTestServer(), await openTestServer()];
  await logIn(former);
  await disturb(former, LOGGED_OUT);
  // The refusal leads to resumeRenewed, which reads the stored user first. A change of server
  // during that read outdates its context: it must put loginCancel, since a logout would hit the
  // new server.
  const reading = jest.spyOn(storedSession, 'readStoredUser').mockImplementationOnce(async () => {
    store.dispatch(selectServerRequest(next));
    await until(() => getContext()?.server === next);
    return undefined;
  });
  store.dispatch(loginRequest({ resume: store.getState().login.user.token! }, true));
  await until(() => store.getState().app.root === ROOT_OUTSIDE && store.getState().server.connected);
  reading.mockRestore();
  // Without that loginCancel the refused login would still count as running here.
  await until(() => !store.getState().login.isFetching);
});
