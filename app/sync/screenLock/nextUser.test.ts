/** @jest-environment node */
import {
  changeSettings,
  disturb,
  getCalls,
  LOGGED_OUT,
  logIn,
  openTestServer,
  takeCalls,
  until,
} from '../testSession';

import { DatabaseManager, saveBatch, type ServerRecord } from '@/database';
import { AppEventEmitter, type PasscodeRequest, type UnlockRequest } from '@/lib/appEvents';
import { ATTEMPTS_KEY } from '@/lib/storageKeys';
import { keyValueStore } from '@/platform/keyValueStore';
import { store } from '@/store';
import { appStart, ROOT_OUTSIDE } from '@/store/actions/app';
import { loginRequest } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';
import { APP_STATE } from '@/store/actionTypes';

import { forgetServer, forgetSession } from '../session/forgetServer';
import { leaveServer } from '../session/openServer';
import { findServerRecord, readUserId } from '../session/storedSession';
import { logIn as enter, wantLogin } from '../session/wantedLogin';
import { countWrongEntry, hasPasscode, isPasscode, storePasscode } from './passcode';
import { leaveChats } from './presence';

const requests: UnlockRequest[] = [];
AppEventEmitter.on('LOCAL_AUTHENTICATE', (request) => void requests.push(request));

afterEach(async () => {
  requests.length = 0;
  // One after another, since a passcode stays while another locked server has a login; it may go
  // only with the last of them.
  for (const server of await DatabaseManager.servers.get('servers').query().fetchIds()) {
    await forgetServer(server);
  }
  store.dispatch(appStart({ root: ROOT_OUTSIDE }));
});

const isLocked = () => !store.getState().login.isLocalAuthenticated;
const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000);

async function lock(server: string, change: Partial<ServerRecord> = {}) {
  const record = (await findServerRecord(server))!;
  await saveBatch(DatabaseManager.servers, () => [
    record.prepareUpdate((row) => void Object.assign(row, { autoLock: true, ...change })),
  ]);
  return record;
}

/** As a session that the server has ended, hours ago. */
async function loseSession(url: string) {
  // The session is forgotten, but the server's record and the passcode stay. The lock is
  // back-dated afterwards, and biometry is set so that a test can see it cleared for the next
  // user.
  await forgetSession(url);
  store.dispatch(appStart({ root: ROOT_OUTSIDE }));
  return lock(url, { lastLocalAuthenticatedSession: hoursAgo(5), biometry: true });
}

test('a lock waits for its own user to come back, and for nobody else', async () => {
  const url = await openTestServer();
  await logIn(url);
  await storePasscode('135790');
  await loseSession(url);
  const body = JSON.stringify({ user: 'demo', password: 'halvora-demo' });
  const reply = await fetch(`${url}/api/v1/login`, { method: 'POST', body });
  // Any other way in than a typed password leaves it open who holds the device.
  const resume = (await reply.json()).data.authToken;
  store.dispatch(selectServerRequest(url));
  await until(() => store.getState().server.connected);
  enter(wantLogin(), loginRequest({ resume }));
  await until(() => requests.length);
  requests[0]!.submit(false);
  // The new session has to be stored before it is lost again below.
  await until(() => readUserId(url));

  const record = await loseSession(url);
  await logIn(url, 'second');
  // Still the one request from before: somebody else is not asked for a passcode that they can't
  // know, and the lock is taken away instead.
  expect(requests).toHaveLength(1);
  const { autoLock, biometry } = record;
  expect([await hasPasscode(), !!autoLock, !!biometry]).toEqual([false, false, false]);
});

test("the account's own password stands in for a forgotten passcode, unless that locks another login", async () => {
  const [url, other] = [await openTestServer(), await openTestServer()];
  const choose = ({ submit }: PasscodeRequest) => submit('246802');
  AppEventEmitter.on('CHANGE_PASSCODE', choose);
  await logIn(url);
  await storePasscode('135790');
  await loseSession(url);
  await logIn(url);
  // From here a demand for a new passcode would go unanswered, so a login that wrongly made one
  // would hang.
  AppEventEmitter.off('CHANGE_PASSCODE', choose);
  // No lock was shown, since the typed password proved the user, and their new choice has replaced
  // 135790.
  expect([requests.length, await isPasscode('246802')]).toEqual([0, true]);

  await logIn(other);
  // Now the passcode also locks a server with a login. Replacing it on the strength of the first
  // account's password would open that one too, so the lock asks instead.
  await lock(other);
  await loseSession(url);
  const returning = logIn(url);
  await until(() => requests.length);
  expect(await isPasscode('246802')).toBe(true);
  requests[0]!.submit(false);
  await returning;
});

test('whoever comes after the user of a lock that the server demands chooses a passcode of their own', async () => {
  const url = await openTestServer();
  await changeSettings(url, { Force_Screen_Lock: true, Force_Screen_Lock_After: 300 });
  let passcode = '135790';
  // Reads the variable when the request comes, so through one listener the first user chooses
  // 135790 and the second 246802.
  const choose = ({ submit }: PasscodeRequest) => submit(passcode);
  AppEventEmitter.on('CHANGE_PASSCODE', choose);
  await logIn(url);
  await loseSession(url);
  passcode = '246802';
  await logIn(url, 'second');
  AppEventEmitter.off('CHANGE_PASSCODE', choose);
  // The 300 comes from the server's setting: no line of this test writes autoLockTime to the
  // record.
  expect([await isPasscode('246802'), (await findServerRecord(url))!.autoLockTime]).toEqual([true, 300]);
});

test('the passcode goes with a logout, but not while it locks another login', async () => {
  const [first, second] = [await openTestServer(), await openTestServer()];
  await logIn(first);
  await storePasscode('135790');
  // One wrong entry is stored, so that the end can show the count going with the passcode.
  await countWrongEntry();
  await lock(first);
  await logIn(second);
  // The first server is locked and has a login, which makes forgetPasscode return before it
  // removes anything.
  await forgetServer(second);
  expect(await isPasscode('135790')).toBe(true);
  await forgetServer(first);
  expect([await hasPasscode(), await keyValueStore.getItem(ATTEMPTS_KEY)]).toEqual([false, null]);
});

test('a lock keeps nobody from the login once the server itself has ended the session behind it', async () => {
  const url = await openTestServer();
  await logIn(url);
  await storePasscode('135790');
  // The user goes away from the server with the session still stored, so that selecting it again
  // meets both a due lock and a saved login.
  await leaveChats();
  leaveServer();
  store.dispatch(appStart({ root: ROOT_OUTSIDE }));
  await lock(url, { lastLocalAuthenticatedSession: hoursAgo(5) });
  const byGateway = { status: 401, body: { code: 401, message: 'Unauthorized' } };
  await disturb(
    url,
    { call: 'GET users.getPreferences', ...byGateway, times: 2 },
    { call: 'POST login', ...byGateway },
    LOGGED_OUT,
  );
  await takeCalls(url);
  store.dispatch(selectServerRequest(url));
  await until(() => requests.length);
  // No request is submitted, so the lock can open only by being lifted once the session behind it
  // is gone.
  await until(() => {
    store.dispatch({ type: APP_STATE.FOREGROUND });
    return !isLocked();
  });
  expect(await getCalls(url, 'POST login')).toHaveLength(2);
  expect(await readUserId(url)).toBeNull();
  // Should it be the same person who comes back.
  expect((await findServerRecord(url))!.autoLock).toBe(true);
});
