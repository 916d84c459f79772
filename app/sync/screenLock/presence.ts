import { Q } from '@nozbe/watermelondb';

import { DatabaseManager, saveBatch, type ServerRecord } from '@/database';
import { logError } from '@/lib/log';
import { otherPages } from '@/platform/otherPages';
import { store } from '@/store';
import { isLocked } from '@/store/selectors';

import { DEFAULT_AUTO_LOCK } from './constants';

// Whether the user is there, and for how long they have been away.

/** Between two looks at whether the user has been away for too long. */
const LOOK_PAUSE = 30_000;

/** The server whose chats the user has last seen past its lock. */
let entered: ServerRecord | undefined;
/** Set while they still have them in front. */
let sayLeft: (() => void) | undefined;
/** When they left them: by the device's clock, and by one that nobody can set. */
let leftAt = { time: 0, tick: 0 };
let looking: ReturnType<typeof setInterval> | undefined;

export const getEntered = () => entered;

export const updateLock = (record: ServerRecord, change: Partial<ServerRecord>) =>
  saveBatch(DatabaseManager.servers, () => [
    record.prepareUpdate((row) => void Object.assign(row, change)),
  ]).catch(logError);

/** Notes that the user is past the lock, or was at that time. */
export async function notePassed(record: ServerRecord, time = Date.now()) {
  if (isLocked(store.getState())) return;
  await updateLock(record, { lastLocalAuthenticatedSession: new Date(time), lockDue: false });
}

/** Whether the user has to pass a server's lock, if it has one. */
export function isDue(record: ServerRecord): boolean {
  const { id, lastLocalAuthenticatedSession: last, autoLockTime, lockDue } = record;
  if (sayLeft && entered?.id === id) return false;
  if (lockDue) return true;
  if (!last) return false;
  const seen = Math.max(last.getTime(), otherPages.lastSeen(id));
  const away = Math.trunc((Date.now() - seen) / 1000);
  // The clock may have been set back meanwhile. Of a user who has been in another page since, this one knows no more.
  const isLeftHere = entered?.id === id && seen <= leftAt.time;
  const atLeast = isLeftHere ? (performance.now() - leftAt.tick) / 1000 : 0;
  // A time to come means the same.
  const isRecent = away >= 0 && Math.max(away, atLeast) < (autoLockTime || DEFAULT_AUTO_LOCK);
  return !isRecent;
}

/** Stores which locks are due: from then on only the user opens them, whatever the clock says and however the app ends. */
export async function keepDueLocks() {
  try {
    const locked = await DatabaseManager.servers.get('servers').query(Q.where('auto_lock', true)).fetch();
    await saveBatch(DatabaseManager.servers, () =>
      locked
        .filter((record) => !record.lockDue && isDue(record))
        .map((record) => record.prepareUpdate((row) => void (row.lockDue = true))),
    );
  } catch (error) {
    logError(error);
  }
}

/** Not only when they are back: the app may be ended and the clock set back before that. */
function look() {
  if (entered?.autoLock && !entered.lockDue && isDue(entered)) void keepDueLocks();
}

/** The user has a server's chats before them, or would have them if the app were in front. */
export function enterChats(record: ServerRecord, isHere: boolean) {
  sayLeft?.();
  entered = record;
  sayLeft = isHere ? otherPages.enter(record.id) : undefined;
  looking ??= setInterval(look, LOOK_PAUSE);
}

/** From now on the user counts as away. Needs no connection. */
export async function leaveChats() {
  if (!sayLeft || !entered) return;
  sayLeft();
  sayLeft = undefined;
  leftAt = { time: Date.now(), tick: performance.now() };
  await notePassed(entered, leftAt.time);
}
