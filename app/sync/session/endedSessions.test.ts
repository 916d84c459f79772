/** @jest-environment node */
import {
  act,
  calm,
  disturb,
  getCalls,
  logIn,
  logOutEverywhere,
  openTestServer,
  turn,
  until,
} from '../testSession';

import { DatabaseManager, getDatabase, saveBatch } from '@/database';
import { pause } from '@/lib/pause';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CURRENT_SERVER, ENDED_SESSIONS_KEY, LEAVING_KEY } from '@/lib/storageKeys';
import { runInOnePage } from '@/platform/onePage';
import { push } from '@/platform/push';
import { store } from '@/store';
import { ROOT_INSIDE, ROOT_LOADING, ROOT_OUTSIDE } from '@/store/actions/app';
import { loginRequest, logout, setUser } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';
import type { User } from '@/store/types';

import { getContext } from '../context';
import { noteEnd } from './endedSessions';
import { finishLogout, forgetSession } from './forgetServer';
import { leaveServer } from './openServer';
import { removePerson } from './personalData';
import { findServerRecord, readUserId, removeLogin, storeSession } from './storedSession';
import { logIn as enter, wantLogin } from './wantedLogin';

/** A phone whose maker gives it another token after each end. */
let round = 0;
/**
 * While false, push.stop throws before it raises the round, so the device keeps its token.
 */
let hasNetwork = true;
jest.spyOn(push, 'requestToken').mockImplementation(async () => `device ${round}`);
const stop = jest.spyOn(push, 'stop').mockImplementation(async () => {
  if (!hasNetwork) throw new Error('no network');
  round++;
});

/**
 * The list of sessions still to be ended is removed altogether once nothing is left in it, so null
 * means that all are dealt with.
 */
const isOver = async () => (await PreferenceStore.getMapAsync(ENDED_SESSIONS_KEY)) === null;
/** Takes it away, too. */
const isRegistered = (url: string, token: string) =>
  act(url, 'demo', 'DELETE push.token', { token }).then(
    () => true,
    () => false,
  );
/**
 * In the order of the calls, so the last entry is the token that the server was told most
 * recently.
 */
const registrations = async (url: string) =>
  (await getCalls(url, 'POST push.token')).map(({ value }) => value);
/**
 * Goes past the app's client and store: the server itself says whether the token still opens a
 * session.
 */
const mayLogIn = async (url: string, resume: string) => {
  const request = { method: 'POST', headers: { 'Content-Type': 'application/json' } };
  return (await fetch(`${url}/api/v1/login`, { ...request, body: JSON.stringify({ resume }) })).ok;
};

afterEach(logOutEverywhere);

test('what a logout without a connection could not end is ended with the next one, and then forgotten', async () => {
  const url = await openTestServer();
  await logIn(url);
  // The round is still 0 in this first test. Later ones read it anew, since it goes on counting
  // through the file.
  await until(async () => (await registrations(url)).includes('device 0'));
  const { token } = store.getState().login.user;

  // Both ways are cut, the server's and that of the push service, so neither the session nor the
  // device's token can be ended during the logout.
  await turn(url, 'down');
  hasNetwork = false;
  store.dispatch(logout());
  await until(() => store.getState().app.root === ROOT_OUTSIDE);
  hasNetwork = true;
  await turn(url, 'restore');
  expect(await mayLogIn(url, token!)).toBe(true);
  expect(await isOver()).toBe(false);

  // Selecting the server again is enough to end what was left over; nobody has to log in.
  store.dispatch(selectServerRequest(url));
  await until(isOver);
  expect(await mayLogIn(url, token!)).toBe(false);
  expect(await isRegistered(url, 'device 0')).toBe(false);
  // The stop that failed did not count, so exactly one has succeeded since, and the device has
  // moved from "device 0" to "device 1".
  expect(round).toBe(1);
});

// Neither answer proves that the session has ended, so the note of it must stay until a later try.
// A 401 alone is not enough: this one has a gateway's body, unlike the one with the status "error"
// in the last test.
test.each([
  [
    'a server with too much to do',
    { status: 429, body: { success: false, error: 'error-too-many-requests' } },
  ],
  ['a server behind a gateway that refuses everybody', { status: 401, body: { message: 'Unauthorized' } }],
])('%s is told once more that a session is over', async (_, refusal) => {
  const url = await openTestServer();
  await logIn(url);
  const { token } = store.getState().login.user;
  await disturb(url, { call: 'POST logout', ...refusal });
  store.dispatch(logout());
  await until(() => store.getState().app.root === ROOT_OUTSIDE);
  expect(await isOver()).toBe(false);
  store.dispatch(selectServerRequest(url));
  await until(isOver);
  expect(await mayLogIn(url, token!)).toBe(false);
});

/** Of the logout that an app was at when it was closed, once it starts anew. */
async function finish(url: string) {
  await PreferenceStore.setStringAsync(LEAVING_KEY, url);
  await finishLogout();
}

test.each([
  ['right after the logout', finish],
  ['once the logout had noted the session', (url: string) => noteEnd(url).then(() => finish(url))],
  ['before the server ended the session, behind a lock', forgetSession],
])('a phone shows no more messages of somebody who is logged out: closed %s', async (_, forget) => {
  const url = await openTestServer();
  await logIn(url);
  await until(async () => (await registrations(url)).length);
  // Token and device are read before anything is forgotten: the store is emptied below, and the
  // round moves on with the next stop.
  const device = `device ${round}`;
  const { token } = store.getState().login.user;
  leaveServer();
  // With no user in the store, the rest has to work from what the device has stored, as after a
  // new start.
  store.dispatch(setUser({ id: undefined, token: undefined }));

  await forget(url);
  store.dispatch(selectServerRequest(url));
  // Two things finish independently: the device gets another token, and the note of the ended
  // session goes.
  await until(async () => `device ${round}` !== device && (await isOver()));
  expect(await isRegistered(url, device)).toBe(false);
  expect(await mayLogIn(url, token!)).toBe(false);
});

/** What another page leaves that is closed in the midst of a logout, while this one stands at the login form. */
const cutOff = {
  'before the logout had noted the session': async () => {},
  'before the chats went': async (url: string) => {
    await noteEnd(url);
    await removePerson(url);
    await PreferenceStore.removeItem(CURRENT_SERVER);
    const record = await findServerRecord(url);
    await saveBatch(DatabaseManager.servers, () => [record?.prepareDestroyPermanently()]);
  },
};

test.each(Object.entries(cutOff))(
  'the next person is let in by a page beside the one closed %s',
  async (_, close) => {
    const url = await openTestServer();
    await logIn(url);
    const { user } = store.getState().login;
    leaveServer();
    getDatabase(url).end();
    await removeLogin(url);
    store.dispatch(setUser({ id: undefined, token: undefined }));
    store.dispatch(selectServerRequest(url));
    await until(() => store.getState().app.root === ROOT_OUTSIDE && store.getState().server.connected);
    // Puts the first user's session back into storage while this page stays at the login form, as
    // if the other page had still been logged in.
    await storeSession(url, user as User);
    await close(url);

    enter(wantLogin(), loginRequest({ user: 'second', password: 'halvora-demo' }));
    await until(() => store.getState().app.root === ROOT_INSIDE);
    // The second case has removed this key, so the login has to write it again.
    expect(await PreferenceStore.getStringAsync(CURRENT_SERVER)).toBe(url);
    await until(async () => !(await mayLogIn(url, user.token!)));
    // Ending the first user's session must not hit the one that has just begun on the same server.
    expect(await mayLogIn(url, store.getState().login.user.token!)).toBe(true);
  },
);

test('whoever logs in while another page logs out is let in after it, and stays', async () => {
  const url = await openTestServer();
  store.dispatch(selectServerRequest(url));
  await until(() => store.getState().app.root === ROOT_OUTSIDE && store.getState().server.connected);
  await PreferenceStore.setStringAsync(LEAVING_KEY, url);
  let goOn = () => {};
  const isHeldUp = new Promise<void>((resolve) => (goOn = resolve));
  // Holds the logout's turn until goOn is called and only then removes the person, so the login
  // meets a logout that is half done.
  const leaving = runInOnePage('logout', () => isHeldUp.then(() => removePerson(url)));

  enter(wantLogin(), loginRequest({ user: 'second', password: 'halvora-demo' }));
  await until(async () => (await getCalls(url, 'POST login')).length);
  // The server has been asked by now. The second gives a login that does not wait its chance to
  // store the session too early, where removePerson would then wipe it out.
  await pause(1000);
  goOn();
  await leaving;
  await until(() => store.getState().app.root === ROOT_INSIDE);
  expect(await readUserId(url)).toBe(store.getState().login.user.id);
});

test('the chats go without waiting for the server, which may take long to end the session', async () => {
  const url = await openTestServer();
  await logIn(url);
  await disturb(url, { call: 'POST logout', delay: 60_000, times: 1 });
  store.dispatch(logout());
  // The record goes while the answer to the logout is still held back for up to 60 seconds.
  await until(async () => !(await findServerRecord(url)));
  // The notice stays up, as the logout is not through yet; the login form comes after calm.
  expect(store.getState().app.root).toBe(ROOT_LOADING);
  await calm(url);
  await until(isOver);
  await until(() => store.getState().app.root === ROOT_OUTSIDE);
});

test('after a logout the other workspaces learn by which token they reach the device now', async () => {
  const [first, second, third] = [await openTestServer(), await openTestServer(), await openTestServer()];
  // Each login makes its server the current one, so the logout below concerns the third, and the
  // first two remain.
  for (const url of [first, second, third]) {
    await logIn(url);
    await until(async () => (await registrations(url)).length);
  }
  const former = `device ${round}`;
  // Where the server has ended the session, only the device itself can end the notifications.
  stop.mockClear();
  await disturb(third, { call: 'DELETE push.token', status: 401, body: { status: 'error' } });
  store.dispatch(logout());
  // There may be no context for a moment between the two servers, hence the first half of the
  // condition.
  await until(() => getContext() && getContext()!.server !== third);
  expect(stop).toHaveBeenCalledTimes(1);
  // One stop changes the token for the whole device, so the servers that remain would send to a
  // dead one unless they are told the new one.
  for (const url of [first, second])
    await until(async () => (await registrations(url)).at(-1) === `device ${round}`);
  expect(`device ${round}`).not.toBe(former);
  await until(isOver);
});
