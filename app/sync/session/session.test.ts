/** @jest-environment node */
import {
  act,
  calm,
  disturb,
  getCalls,
  logIn,
  LOGGED_OUT,
  logOutEverywhere,
  openTestServer,
  turn,
  until,
} from '../testSession';

import { Q } from '@nozbe/watermelondb';

import * as serverCheck from '@/client/serverCheck';
import { DatabaseManager, getDatabase, prepareCreate, saveBatch } from '@/database';
import { AppEventEmitter, type TwoFactorRequest } from '@/lib/appEvents';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CURRENT_SERVER } from '@/lib/storageKeys';
import { NavigationService } from '@/navigation/NavigationService';
import * as alerts from '@/platform/alert';
import * as buildSettings from '@/platform/buildSettings';
import { system } from '@/platform/system';
import { store } from '@/store';
import { appInit, ROOT_INSIDE, ROOT_OUTSIDE, ROOT_SET_USERNAME } from '@/store/actions/app';
import { deleteUser, loginCancel, loginRequest, logout, registerRequest } from '@/store/actions/login';
import { selectServerRequest, serverRequest } from '@/store/actions/server';
import type { User } from '@/store/types';

import { getContext } from '../context';
import { changeLanguage } from './changeLanguage';
import * as loadServerData from './loadServerData';
import * as storedSession from './storedSession';
import { readUserId, removeLogin, storeSession } from './storedSession';
import { logIn as ask, wantLogin } from './wantedLogin';

/**
 * Stands for the whole file, so calls add up from one test to the next. A test that counts them,
 * or waits for one, has to clear the mock first.
 */
const showAlert = jest.spyOn(alerts, 'showAlert').mockReturnValue(0);
const root = () => store.getState().app.root;

test('a logout leaves nothing of the server, and goes on to another one with a user', async () => {
  const [first, second] = [await openTestServer(), await openTestServer()];
  await logIn(first);
  await logIn(second, 'second');
  // Nothing of the first server's session was tried on the second.
  expect(await getCalls(second, 'POST login')).toHaveLength(1);

  // Also when the server can't be told.
  await turn(second, 'down');
  store.dispatch(logout());
  await until(() => getContext()?.server === first);
  // handleSelectServer makes a server current first and opens the app after its stored data are
  // shown, so the new context alone doesn't mean that the user is inside.
  await until(() => store.getState().login.user.username === 'demo' && root() === ROOT_INSIDE);

  expect(await readUserId(second)).toBeNull();
  const known = await DatabaseManager.servers.get('servers').query().fetch();
  // The whole table is compared, so a test put ahead of this one must not leave a server record
  // behind.
  expect(known.map(({ id }) => id)).toEqual([first]);
  expect(await getDatabase(second).get('settings').query().fetchCount()).toBe(0);

  store.dispatch(logout());
  await until(() => root() === ROOT_OUTSIDE);
  // No server with a user is left to go on to, so the stored choice that handleSelectServer had
  // written has to go as well.
  expect(await PreferenceStore.getStringAsync(CURRENT_SERVER)).toBeNull();
});

test('a server is sent only the login that it issued, whatever ids it names', async () => {
  const [home, other] = [await openTestServer(), await openTestServer()];
  // Gives no password: the login comes from the stored session, whose token openServer's resume
  // takes from the store.
  const enter = async (url: string) => {
    store.dispatch(selectServerRequest(url));
    await until(() => getContext()?.server === url && store.getState().login.isAuthenticated);
    return store.getState().login.user;
  };
  await logIn(other);
  // The comma runs the login on home first and reads the store after it, so this id and token are
  // the ones that home issued.
  const { id, token } = (await logIn(home), store.getState().login.user);
  // Both servers give the user the same id, so an id can't tell which of them a token belongs to.
  // That is why the line below looks for home's token among the logins sent to the other.
  expect((await enter(other)).id).toBe(id);
  expect(JSON.stringify(await getCalls(other, 'POST login'))).not.toContain(token);

  // A session that turns out to be somebody else's is over.
  const request = { method: 'POST', body: JSON.stringify({ user: 'second', password: 'halvora-demo' }) };
  const headers = { 'Content-Type': 'application/json' };
  const body = await (await fetch(`${other}/api/v1/login`, { ...request, headers })).json();
  await enter(home);
  // The resumed login is answered with a real login of 'second', so the user in the answer is not
  // the one whose session was stored.
  await disturb(other, { call: 'POST login', status: 200, body });
  store.dispatch(selectServerRequest(other));
  await until(async () => !(await readUserId(other)));
  // The ended session and the one on home share their user id. Removing a login by id instead of
  // by server would take this one along.
  expect(await readUserId(home)).toBe(id);
  expect((await enter(home)).token).toBe(token);
  store.dispatch(logout());
  await until(() => root() === ROOT_OUTSIDE);
});

test("the carrier's word for the phone's number goes to the operator's own server alone", async () => {
  const [own, other] = [await openTestServer(), await openTestServer()];
  // The same word is dispatched on both servers, so the address in BASE_API_URL is what makes the
  // difference between them.
  const operator = jest.replaceProperty(buildSettings, 'BASE_API_URL', own);
  const logInByNumber = async (url: string) => {
    store.dispatch(selectServerRequest(url));
    await until(() => getContext()?.server === url && store.getState().server.connected);
    store.dispatch(registerRequest('carrier-13800138000'));
  };
  await logInByNumber(other);
  // The failure is waited for before the calls are counted. Counted at once, there would be none
  // even if one were about to be sent.
  await until(() => store.getState().login.failure);
  expect(await getCalls(other, 'POST mobile.token')).toHaveLength(0);
  await logInByNumber(own);
  await until(() => root() === ROOT_SET_USERNAME);
  operator.restore();
  await logOutEverywhere();
});

test('a login that is faster than the choice of its server stays inside', async () => {
  const url = await openTestServer();
  let showStored = () => {};
  // A promise that the test settles itself: it holds handleSelectServer at showStoredData, after
  // the server has become current and before the app is opened.
  const reading = new Promise<void[]>((resolve) => (showStored = () => resolve([])));
  const showStoredData = jest.spyOn(loadServerData, 'showStoredData').mockReturnValueOnce(reading);
  store.dispatch(selectServerRequest(url));
  await until(() => showStoredData.mock.calls.length > 0);
  store.dispatch(loginRequest({ user: 'demo', password: 'halvora-demo' }));
  await until(() => root() === ROOT_INSIDE);
  // The choice of the server goes on from here. It found no stored user when it began, and the
  // token now in the store is what keeps it from opening ROOT_OUTSIDE over the login.
  showStored();
  await until(() => store.getState().server.connected);
  expect(root()).toBe(ROOT_INSIDE);
});

test('a password typed while its server is still being entered goes to no other', async () => {
  const [first, second] = [await openTestServer(), await openTestServer()];
  store.dispatch(selectServerRequest(first));
  await until(() => getContext()?.server === first && store.getState().server.connected);
  // Keeps the second server from being selected for a moment, so the first is still the current
  // one when the password is dispatched.
  await disturb(second, { call: 'GET settings.oauth', delay: 300 });
  store.dispatch(serverRequest(second));
  store.dispatch(loginRequest({ user: 'demo', password: 'halvora-demo' }));
  await until(() => root() === ROOT_INSIDE && getContext()?.server === second);
  expect(await getCalls(first, 'POST login')).toEqual([]);
});

test('whoever goes back while another server is being entered stays there', async () => {
  const [first, second] = [await openTestServer(), await openTestServer()];
  // Far longer than the test runs: the answer comes when calm lets it go, not by the clock.
  await disturb(second, { call: 'GET settings.oauth', delay: 60_000 });
  store.dispatch(serverRequest(second));
  await until(async () => (await getCalls(second, 'GET settings.oauth')).length);
  // This action wins the race in watchServerRequest, which cancels the check of the second server
  // wherever it stands.
  store.dispatch(selectServerRequest(first));
  await until(() => getContext()?.server === first);
  await calm(second);
  // There is no event to wait for where nothing should happen, so the released answer gets half a
  // second to show an effect.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(getContext()?.server).toBe(first);
});

test('a login that is given up logs nobody in, however late its answer comes', async () => {
  const url = await openTestServer();
  store.dispatch(selectServerRequest(url));
  await until(() => getContext()?.server === url && store.getState().server.connected);
  await disturb(url, { call: 'POST login', delay: 60_000 });
  store.dispatch(loginRequest({ user: 'demo', password: 'halvora-demo' }));
  // Cancelled before the request had reached the server, the login would have no late answer, and
  // the test would prove nothing.
  await until(async () => (await getCalls(url, 'POST login')).length);
  store.dispatch(loginCancel());
  // Read without a wait: giving up has to show in the store at once, not when the answer comes.
  expect(store.getState().login.isFetching).toBe(false);
  await calm(url);
  await new Promise((resolve) => setTimeout(resolve, 500));
  // The store alone is not enough: the late answer must not be carried on to the server by a
  // further login either.
  expect(await getCalls(url, 'method login')).toEqual([]);
  expect(store.getState().login.isAuthenticated).toBe(false);
});

test('a login is over when another page has let somebody else in since', async () => {
  const url = await openTestServer();
  const restart = jest.spyOn(system, 'restartApp').mockImplementation(() => {});
  store.dispatch(selectServerRequest(url));
  await until(() => getContext()?.server === url && store.getState().server.connected);
  await disturb(url, { call: 'POST login', delay: 60_000 });
  ask(wantLogin(), loginRequest({ user: 'demo', password: 'halvora-demo' }));
  await until(async () => (await getCalls(url, 'POST login')).length);
  // Plays the other page: the stored login changes, while the store of this page knows nothing of
  // it.
  await storeSession(url, { id: 'other', token: 'token', username: 'other' } as never);
  await calm(url);
  // Where giveDataTo finds the login overtaken, it gives up the new session, restarts the app and
  // throws Cancelled. The mock keeps this page running, so that what is left can be looked at.
  await until(() => restart.mock.calls.length);
  restart.mockRestore();
  expect(await readUserId(url)).toBe('other');
  expect(root()).toBe(ROOT_OUTSIDE);
  // The server refuses it, which would end a later test's way through all sessions.
  await removeLogin(url);
});

test('a session that ends while its user chooses a name leads back to the login', async () => {
  const url = await openTestServer();
  const operator = jest.replaceProperty(buildSettings, 'BASE_API_URL', url);
  store.dispatch(selectServerRequest(url));
  await until(() => getContext()?.server === url && store.getState().server.connected);
  store.dispatch(registerRequest('carrier-13800138000'));
  await until(() => root() === ROOT_SET_USERNAME);
  // Clears the calls of the tests before, without which the count of one below would not hold.
  showAlert.mockClear();
  const { id, token } = store.getState().login.user;
  const headers = { 'X-Auth-Token': token!, 'X-User-Id': id! };
  // Sent past the app, so that the session ends on the server and the page has to find out by
  // itself.
  await fetch(`${url}/api/v1/logout`, { method: 'POST', headers });
  await until(() => root() === ROOT_OUTSIDE);
  // toEqual passes over fields that are undefined, so a user emptied by merging undefined values
  // counts as empty here.
  expect(store.getState().login.user).toEqual({});
  expect(showAlert).toHaveBeenCalledTimes(1);
  operator.restore();
});

test('a code that is accepted only after the user has gone to another server logs in nowhere', async () => {
  const [first, second] = [await openTestServer(), await openTestServer()];
  const open = async (url: string) => {
    store.dispatch(selectServerRequest(url));
    await until(() => getContext()?.server === url);
  };
  await open(first);
  await disturb(first, {
    call: 'POST mobile.login',
    delay: 60_000,
    body: { success: true, authToken: 'first' },
  });
  store.dispatch(loginRequest({ mobile: '13800138000', code: '1234' }));
  await open(second);
  // Going to another server doesn't end the wait for the code. The login is over when its late
  // answer arrives, and by then the second server is current and could be sent the token 'first'.
  expect(store.getState().login.isFetching).toBe(true);
  await calm(first);
  await until(() => !store.getState().login.isFetching);
  expect(await getCalls(second, 'POST login')).toEqual([]);
});

test.each([{ status: 502 }, { status: 401, body: { message: 'Unauthorized' } }])(
  'a code that was exchanged counts for the next press where a gateway refused the login after it: %j',
  async (refusal) => {
    const url = await openTestServer();
    store.dispatch(selectServerRequest(url));
    await until(() => getContext()?.server === url && store.getState().server.connected);
    await disturb(url, { call: 'POST mobile.login', body: { success: true, authToken: 'exchanged' } });
    await disturb(url, { call: 'POST login', ...refusal });
    const tokensTried = async () => (await getCalls(url, 'POST login')).map(({ resume }) => resume);
    for (const press of [1, 2]) {
      store.dispatch(loginRequest({ mobile: '13800138000', code: '1234' }));
      // The failure of the first press may still be in the store at the second one, so the number
      // of logins is asked for as well.
      await until(async () => (await tokensTried()).length === press && store.getState().login.failure);
    }
    expect(await tokensTried()).toEqual(['exchanged', 'exchanged']);
    // The code was exchanged once for two presses: the second sent the token kept from the first,
    // as the two equal entries above show.
    expect(await getCalls(url, 'POST mobile.login')).toHaveLength(1);
  },
);

test('a code that was exchanged and not used leaves no session once somebody else is inside', async () => {
  const url = await openTestServer();
  store.dispatch(selectServerRequest(url));
  await until(() => getContext()?.server === url && store.getState().server.connected);
  await getContext()!.client.sendCode('13800000001');
  await disturb(url, { call: 'POST login', status: 502 });
  store.dispatch(loginRequest({ mobile: '13800000001', code: '123456' }));
  await until(() => store.getState().login.failure);
  // The empty default lets a missing call fail at the expectation below, instead of in the
  // destructuring.
  const [{ resume } = {}] = await getCalls(url, 'POST login');
  expect(resume).toBeTruthy();
  await logIn(url, 'second');
  // Asks the server itself by logging in with the token, apart from the app, whose store holds
  // another user by then.
  const isAlive = async () => {
    const request = { method: 'POST', headers: { 'Content-Type': 'application/json' } };
    return (await fetch(`${url}/api/v1/login`, { ...request, body: JSON.stringify({ resume }) })).ok;
  };
  // Waited for, because the unused session may still be ending after the second user is inside.
  await until(async () => !(await isAlive()));
  expect(store.getState().login.user.username).toBe('second');
  await logOutEverywhere();
});

test('a session that the server ends leaves of the chats only what was not sent', async () => {
  const url = await openTestServer();
  const { database } = await logIn(url);
  // Goes by the current context at the time of the call, since it is used after a second login and
  // not with the database of the first.
  const readKept = () =>
    getContext()!
      .database.get('messages')
      .query(Q.where('id', Q.oneOf(['failed', 'sent'])))
      .fetchIds();
  await saveBatch(database, () => [
    prepareCreate(database.get('messages'), 'failed', (row) => void (row.status = 2)),
    prepareCreate(database.get('messages'), 'sent', (row) => void (row.status = 0)),
  ]);
  const leads = jest.fn();
  AppEventEmitter.on('NewServer', leads);
  const isMounted = jest.spyOn(NavigationService, 'isMounted').mockReturnValue(true);
  await disturb(url, LOGGED_OUT);
  // The same request that openServer's resume sends on a connection, here answered with
  // LOGGED_OUT.
  store.dispatch(loginRequest({ resume: store.getState().login.user.token! }, true));
  await until(() => leads.mock.calls.length > 0);
  isMounted.mockRestore();
  AppEventEmitter.off('NewServer', leads);
  expect(leads).toHaveBeenCalledWith({ server: url });
  expect(await readUserId(url)).toBeNull();
  await logIn(url);
  // One row of the two is left, so the unsent message has outlived both the end of the session and
  // the new login of the same user.
  expect(await readKept()).toEqual(['failed']);
});

test('a gateway that refuses everybody for a moment ends no session', async () => {
  const url = await openTestServer();
  await logIn(url);
  await disturb(url, { call: 'POST login', status: 401, body: { code: 401, message: 'Unauthorized' } });
  store.dispatch(loginRequest({ resume: store.getState().login.user.token! }, true));
  await until(() => store.getState().login.failure);
  // No login is dispatched after the failure: the app has to try again by itself, with the session
  // that it kept.
  await until(() => store.getState().login.isAuthenticated);
  expect(root()).toBe(ROOT_INSIDE);
});

test('a refused session goes on with the one that the same user has begun in another page', async () => {
  const url = await openTestServer();
  await logIn(url);
  const token = store.getState().login.user.token!;
  await disturb(url, LOGGED_OUT);
  store.dispatch(loginRequest({ resume: 'former' }, true));
  // The three are the login of logIn, the refused 'former', and the one with the token that is
  // stored for the same user.
  await until(async () => (await getCalls(url, 'POST login')).length === 3);
  await until(() => store.getState().login.isAuthenticated);
  expect(store.getState().login.user.token).toBe(token);
  expect(root()).toBe(ROOT_INSIDE);
});

test('who logs out while the server refuses the session is told nothing of that', async () => {
  const url = await openTestServer();
  await logIn(url);
  await disturb(url, LOGGED_OUT);
  // Puts the logout into the narrowest gap: the refusal is being dealt with and has just asked for
  // the stored user. The answer is held back until the logout has left the server, and then names
  // nobody.
  const readStored = jest.spyOn(storedSession, 'readStoredUser').mockImplementationOnce(async () => {
    store.dispatch(logout());
    await until(() => !getContext());
    return undefined;
  });
  // With no other server to lead on to, the logout has to end at ROOT_OUTSIDE, which the wait
  // below relies on.
  const findNext = jest.spyOn(storedSession, 'findServerWithUser').mockResolvedValue(undefined);
  store.dispatch(loginRequest({ resume: store.getState().login.user.token! }, true));
  await until(() => root() === ROOT_OUTSIDE);
  expect(await readUserId(url)).toBeNull();
  readStored.mockRestore();
  findNext.mockRestore();
});

test('a language that was being saved when the session ended lets nobody in again', async () => {
  const url = await openTestServer();
  const operator = jest.replaceProperty(buildSettings, 'BASE_API_URL', url);
  await logIn(url);
  const roots: unknown[] = [];
  const call = 'POST users.setPreferences';
  // One second is long enough for the logout to come between the request and its answer.
  await disturb(url, { call, delay: 1000 });
  const changed = changeLanguage('de');
  await until(async () => (await getCalls(url, call)).length);
  // Notes the root at each change of the store, as a short return to ROOT_INSIDE would be missed
  // by a look at the end.
  const stop = store.subscribe(() => roots.push(root()));
  store.dispatch(logout(true));
  // The save has to be over before the roots are judged, since its late answer is what could lead
  // back inside.
  await changed;
  await until(() => root() === ROOT_OUTSIDE);
  stop();
  operator.restore();
  expect(roots).not.toContain(ROOT_INSIDE);
});

test('a session that ends takes none along that somebody else has begun in another page', async () => {
  const url = await openTestServer();
  await logIn(url);
  const { user } = store.getState().login;
  const restartApp = jest.spyOn(system, 'restartApp').mockImplementation(() => {});
  // Another id under the same server, as another page would store it. The refused token belongs to
  // the user in this page's store, and ending that session must not remove the stored one.
  await storeSession(url, { ...user, id: 'other', token: 'theirs' } as User);
  await disturb(url, LOGGED_OUT);
  store.dispatch(loginRequest({ resume: user.token! }, true));
  await until(() => restartApp.mock.calls.length > 0);
  restartApp.mockRestore();
  expect(await readUserId(url)).toBe('other');
  // Puts back the login that the server issued. 'theirs' is made up, and a later test that came
  // upon it would be refused.
  await storeSession(url, user as User);
});

test('an account that the server would not delete stays logged in', async () => {
  const url = await openTestServer();
  await logIn(url);
  showAlert.mockClear();
  const body = { success: false, error: '稍后再试' };
  await disturb(url, { call: 'POST users.deleteOwnAccount', status: 400, body });
  const { id, token } = store.getState().login.user;
  store.dispatch(deleteUser({ token: token!, uid: id! }));
  // The alert is the sign that the refusal has been dealt with. Before it, the root and the stored
  // login would look untouched in either case.
  await until(() => showAlert.mock.calls.length > 0);
  expect(root()).toBe(ROOT_INSIDE);
  expect(await readUserId(url)).toBe(id);
  // Being inside is not enough: the connection has to be up as well, and may still be on its way
  // when the alert appears.
  await until(() => store.getState().server.connected);
});

test('an account with a second factor is deleted, also when the answer to that gets lost', async () => {
  const url = await openTestServer();
  await logIn(url);
  showAlert.mockClear();
  const call = 'POST users.deleteOwnAccount';
  const details = { method: 'totp' };
  const demand = { success: false, error: 'totp-required', errorType: 'totp-required', details };
  // The answers serve the two attempts in turn: the first asks for the code, the second is held
  // back and ends in a 504, which doesn't tell whether the account is gone.
  await disturb(url, { call, status: 400, body: demand }, { call, status: 504, delay: 60_000 });
  // Takes the place of the dialog for the code and answers as soon as it is asked for.
  const answer = ({ submit }: TwoFactorRequest) => submit('654321');
  AppEventEmitter.on('TWO_FACTOR', answer);

  const { id, token } = store.getState().login.user;
  store.dispatch(deleteUser({ token: token!, uid: id! }));
  await until(async () => (await getCalls(url, call)).length === 2);
  // Deletes the account on the server itself while the app's second attempt is held, as if that
  // attempt had worked and its answer were lost.
  await act(url, 'demo', call, { confirmRelinquish: true });
  await calm(url);
  await until(() => root() === ROOT_OUTSIDE);
  AppEventEmitter.off('TWO_FACTOR', answer);
  expect(await readUserId(url)).toBeNull();
  // The lost answer must not be reported as a failure, since the account is in fact gone.
  expect(showAlert).not.toHaveBeenCalled();
});

test('whoever goes to another server while an account is being deleted stays there', async () => {
  const [other, url] = [await openTestServer(), await openTestServer()];
  await logIn(other);
  await logIn(url);
  const call = 'POST users.deleteOwnAccount';
  await disturb(url, { call, delay: 60_000 });
  const { id, token } = store.getState().login.user;
  store.dispatch(deleteUser({ token: token!, uid: id! }));
  await until(async () => (await getCalls(url, call)).length);
  store.dispatch(selectServerRequest(other));
  await until(() => getContext()?.server === other);
  await calm(url);
  // The deletion was for a server that is no longer current, and still has to remove the login
  // stored for it.
  await until(async () => !(await readUserId(url)));
  await until(() => store.getState().login.isAuthenticated);
  expect(root()).toBe(ROOT_INSIDE);
  expect(getContext()?.server).toBe(other);
});

test('a start opens the session on the built-in server, also without it and after a visit to another one', async () => {
  const [own, other] = [await openTestServer(), await openTestServer()];
  await logIn(own);
  await logIn(other);
  // The server stays down for the start, so coming inside has to rest on what is stored.
  // handleSelectServer opens the app without waiting for a connection.
  await turn(own, 'down');
  const operator = jest.replaceProperty(buildSettings, 'BASE_API_URL', own);
  store.dispatch(appInit());
  await until(() => getContext()?.server === own && root() === ROOT_INSIDE);
  operator.restore();

  store.dispatch(selectServerRequest(other));
  await until(() => getContext()?.server === other && store.getState().login.isAuthenticated);
  // Nobody is logged in on the built-in one. The login may still be ending, and lead on.
  const roots: unknown[] = [];
  // Collects the roots as they come, because ROOT_OUTSIDE may be passed through and gone again
  // before a later look.
  const stop = store.subscribe(() => roots.push(root()));
  store.dispatch(appInit());
  await until(() => roots.includes(ROOT_OUTSIDE));
  stop();
});

test('whoever opens another workspace while a logout is still being told begins there the next time', async () => {
  const [url, other] = [await openTestServer(), await openTestServer()];
  await logIn(other);
  await logIn(url);
  store.dispatch(logout());
  // Dispatched right after the logout without a wait, so that the choice falls into the time in
  // which the logout is still under way.
  store.dispatch(selectServerRequest(other));
  await until(async () => !(await readUserId(url)) && getContext()?.server === other);
  await until(() => store.getState().login.isAuthenticated);
  // A logout can clear this entry, as the first test of the file shows. Finishing late, it must
  // not wipe out the choice made since.
  expect(await PreferenceStore.getStringAsync(CURRENT_SERVER)).toBe(other);
});

test('an answer on the version that comes after the logout brings no server back', async () => {
  const url = await openTestServer();
  const isKnown = () => DatabaseManager.servers.get('servers').query(Q.where('id', url)).fetchCount();
  await logIn(url);
  let answer = () => {};
  // Holds the server's answer until the record is gone. Given earlier, the version would be stored
  // quite properly and the test would show nothing.
  const info = new Promise<Awaited<ReturnType<typeof serverCheck.getServerInfo>>>(
    (resolve) => (answer = () => resolve({ success: true, version: '3.18.2' })),
  );
  const getServerInfo = jest.spyOn(serverCheck, 'getServerInfo').mockReturnValueOnce(info);
  // Selecting the server that is already current keeps its context and asks for the version anew.
  store.dispatch(selectServerRequest(url));
  await until(() => getServerInfo.mock.calls.length > 0);
  store.dispatch(logout());
  await until(async () => !(await isKnown()));
  // refreshVersion goes on from here. Were it to store the version, rememberServer would find no
  // record and create one, so its check that the context is still current decides the outcome.
  answer();
  // Loading ends with the selection, after the answer has been dealt with. Counted sooner, the
  // record could be missing merely because nothing had happened yet.
  await until(() => !store.getState().server.loading);
  expect(await isKnown()).toBe(0);
});
