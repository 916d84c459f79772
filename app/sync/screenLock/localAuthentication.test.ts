/** @jest-environment node */
import { logIn, openTestServer, turn, until } from '../testSession';

import { DatabaseManager, saveBatch, type ServerRecord } from '@/database';
import { AppEventEmitter, type UnlockRequest } from '@/lib/appEvents';
import { PASSCODE_KEY } from '@/lib/storageKeys';
import { secretStore } from '@/platform/secretStore';
import { store } from '@/store';
import { ROOT_INSIDE } from '@/store/actions/app';
import { logout } from '@/store/actions/login';
import { APP_STATE } from '@/store/actionTypes';

import { getContext } from '../context';
import { findServerRecord } from '../session/storedSession';
import { localAuthenticate, saveScreenLock } from './localAuthentication';
import { storePasscode } from './passcode';

/**
 * Requests to pass a lock are collected and left open, so that a test decides when to answer and
 * how: submit(true) stands for biometrics, submit(false) for the passcode.
 */
const requests: UnlockRequest[] = [];
AppEventEmitter.on('LOCAL_AUTHENTICATE', (request) => void requests.push(request));
beforeEach(() => void (requests.length = 0));

const isLocked = () => !store.getState().login.isLocalAuthenticated;
const move = (type: (typeof APP_STATE)['FOREGROUND' | 'BACKGROUND']) => store.dispatch({ type });
const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000);

/**
 * Writes the record directly, since saveScreenLock would set the session time to now and ignore a
 * server that is not entered. The change is spread last, so it wins over the 300 seconds.
 */
async function lockAfterFiveMinutes(server: string, change: Partial<ServerRecord> = {}) {
  const record = (await findServerRecord(server))!;
  await saveBatch(DatabaseManager.servers, () => [
    record.prepareUpdate((row) => void Object.assign(row, { autoLock: true, autoLockTime: 300, ...change })),
  ]);
  return record;
}

/** A passcode belongs to a login, so that it is chosen after it. */
async function enter(url: string, user?: string) {
  await logIn(url, user);
  await storePasscode('135790');
}

test('the server that a logout leads to stays closed until its lock is passed', async () => {
  const [first, second] = [await openTestServer(), await openTestServer()];
  await enter(first);
  await enter(second, 'second');
  await lockAfterFiveMinutes(first, { lastLocalAuthenticatedSession: minutesAgo(5) });

  store.dispatch(logout());
  await until(() => requests.length);
  expect([isLocked(), store.getState().app.root === ROOT_INSIDE, getContext()]).toEqual([
    true,
    false,
    undefined,
  ]);
  requests[0]!.submit(false);
  await until(() => getContext()?.server === first && store.getState().app.root === ROOT_INSIDE);
  expect(isLocked()).toBe(false);
});

test('the time of leaving counts without a connection, and one unlocking lets in all who wait', async () => {
  const url = await openTestServer();
  await enter(url);
  const record = await lockAfterFiveMinutes(url, { lastLocalAuthenticatedSession: minutesAgo(60) });
  await turn(url, 'down');
  await localAuthenticate(url);

  move(APP_STATE.BACKGROUND);
  // Leaving stores its time after the dispatch has returned. Were the record back-dated before
  // that, the late write would bring it to now and the lock would not be due.
  await until(() => record.lastLocalAuthenticatedSession! > minutesAgo(1));
  await lockAfterFiveMinutes(url, { lastLocalAuthenticatedSession: minutesAgo(5) });
  move(APP_STATE.FOREGROUND);
  // Before anything is waited for: the chats are on screen.
  expect(isLocked()).toBe(true);

  // A second caller joins the unlocking that the return to the front began, so one answer settles
  // both.
  const other = localAuthenticate(url);
  move(APP_STATE.BACKGROUND);
  move(APP_STATE.FOREGROUND);
  await until(() => requests.length);
  // Going away and back before the lock is passed must not count as presence: the time is still
  // the back-dated one.
  expect(record.lastLocalAuthenticatedSession! < minutesAgo(4)).toBe(true);
  requests[0]!.submit(false);
  await other;
  expect([isLocked(), requests.length]).toEqual([false, 1]);
});

test('biometrics open only the servers that take them, and a lock is changed only by who is past it', async () => {
  const [home, other] = [await openTestServer(), await openTestServer()];
  for (const server of [home, other]) await enter(server);
  const lastLocalAuthenticatedSession = minutesAgo(5);
  const locked = await lockAfterFiveMinutes(home, { lastLocalAuthenticatedSession });
  move(APP_STATE.BACKGROUND);
  // Back-dated only after the app has left, because leaving notes a time for the server in front,
  // which is this one.
  await lockAfterFiveMinutes(other, { lastLocalAuthenticatedSession, biometry: true });
  move(APP_STATE.FOREGROUND);

  let isHomeOpen = false;
  const opening = localAuthenticate(home).then(() => (isHomeOpen = true));
  await until(() => requests.length);
  // Biometrics open the other server, but home's record has no biometry, so unlock starts again
  // for it and makes the second request, with hasBiometry false.
  requests[0]!.submit(true);
  await until(() => requests.length === 2);
  expect([isHomeOpen, isLocked(), requests[1]!.hasBiometry]).toEqual([false, true, false]);
  requests[1]!.submit(false);
  await opening;

  // The other server is in front still.
  await saveScreenLock(locked, { autoLock: false });
  // saveScreenLock returns before it writes when the record is not that of the entered server, so
  // autoLock stays on.
  expect(locked.autoLock).toBe(true);
});

test('a clock that was set back opens neither the lock at hand nor those of other servers', async () => {
  const [home, other] = [await openTestServer(), await openTestServer()];
  await enter(home);
  const former = await lockAfterFiveMinutes(home);
  await enter(other);
  const record = await lockAfterFiveMinutes(other);
  await localAuthenticate(other);
  await lockAfterFiveMinutes(home, { lastLocalAuthenticatedSession: minutesAgo(5) });

  move(APP_STATE.BACKGROUND);
  const { now } = performance;
  // The steady clock runs on by 300 seconds while Date does not, as if the user had been away for
  // that long and then set the clock back by as much.
  performance.now = () => now() + 300_000;
  move(APP_STATE.FOREGROUND);
  expect(isLocked()).toBe(true);
  await until(() => requests.length && record.lockDue && former.lockDue);
  performance.now = now;
  requests[0]!.submit(false);
  await until(() => !record.lockDue);
  expect(isLocked()).toBe(false);

  // One minute is less than the 300 seconds, yet home asks: passing the other server's lock
  // cleared lockDue there and not on home.
  await lockAfterFiveMinutes(home, { lastLocalAuthenticatedSession: minutesAgo(1) });
  const opening = localAuthenticate(home);
  await until(() => requests.length === 2);
  requests[1]!.submit(false);
  await opening;
});

test('passing the lock in another page opens it here, and storing something else does not', async () => {
  const url = await openTestServer();
  await enter(url);
  const record = await lockAfterFiveMinutes(url);
  await localAuthenticate(url);
  move(APP_STATE.BACKGROUND);
  await lockAfterFiveMinutes(url, { lastLocalAuthenticatedSession: minutesAgo(5) });
  move(APP_STATE.FOREGROUND);
  await until(() => requests.length && record.lockDue);
  // This wakes the same observer as a passed lock would, but the session time is unchanged, so its
  // check finds nothing passed. The 50 ms give it time to run.
  await lockAfterFiveMinutes(url, { name: 'Halvora' });
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(isLocked()).toBe(true);
  // Both fields are needed: the check wants a new time and a lock that is no longer due. The
  // request itself is never answered.
  await lockAfterFiveMinutes(url, { lastLocalAuthenticatedSession: new Date(), lockDue: false });
  await until(() => !isLocked());
});

test('a passcode that is demanded in two pages is chosen once, and in one of them', async () => {
  const url = await openTestServer();
  await enter(url);
  // Without a passcode the server locks although no time has run out, and asks for a choice that
  // nobody makes in this test.
  await secretStore.remove(PASSCODE_KEY);
  await lockAfterFiveMinutes(url);
  const opening = localAuthenticate(url);
  await until(isLocked);
  const noteElsewhere = async () => {
    await lockAfterFiveMinutes(url, { lastLocalAuthenticatedSession: new Date() });
    await new Promise((resolve) => setTimeout(resolve, 50));
  };
  // Until then the chats were in front there.
  await noteElsewhere();
  expect(isLocked()).toBe(true);
  await storePasscode('135790');
  await noteElsewhere();
  await opening;
  expect(isLocked()).toBe(false);
});

test('a choice that is stored late leaves the time when the user was there', async () => {
  const url = await openTestServer();
  await enter(url);
  const record = await lockAfterFiveMinutes(url);
  await localAuthenticate(url);
  let free!: () => void;
  // Holds the writer, so that the write of saveScreenLock has to queue until free is called.
  const busy = DatabaseManager.servers.write(() => new Promise<void>((resolve) => (free = resolve)));
  const saving = saveScreenLock(record, { autoLockTime: 60 });
  // The time is made when saveScreenLock is called, so it can't be later than this. Made inside
  // the queued write, it would be about 50 ms later.
  const chosenAt = Date.now();
  await new Promise((resolve) => setTimeout(resolve, 50));
  free();
  await Promise.all([busy, saving]);
  expect(record.autoLockTime).toBe(60);
  expect(record.lastLocalAuthenticatedSession!.getTime()).toBeLessThanOrEqual(chosenAt);
});
