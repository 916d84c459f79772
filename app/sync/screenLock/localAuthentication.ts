import type { ServerRecord } from '@/database';
import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { Cancelled } from '@/lib/cancelled';
import { events, logError, logEvent } from '@/lib/log';
import { biometrics } from '@/platform/biometrics';
import { device } from '@/platform/device';
import { system } from '@/platform/system';
import { store } from '@/store';
import { setLocalAuthenticated } from '@/store/actions/login';

import { findServerRecord } from '../session/storedSession';
import { hasPasscode, resetAttempts, storePasscode } from './passcode';
import { enterChats, getEntered, isDue, keepDueLocks, leaveChats, notePassed, updateLock } from './presence';

/** Answers whether it was the user. `force` is set where they may refuse biometrics for good. */
export const biometryAuth = (force: boolean) =>
  biometrics.recognise({
    prompt: i18n.t('Local_authentication_biometry_title'),
    cancel: i18n.t(force ? 'Dont_activate' : 'Local_authentication_biometry_fallback'),
  });

/** What the user has set up on the device by the name they know; null when that is nothing. */
export async function supportedBiometryLabel(): Promise<string | null> {
  const kind = await biometrics.findKind();
  if (!kind) return null;
  if (device.isIOS) return kind === 'face' ? 'FaceID' : 'TouchID';
  return i18n.t(
    kind === 'face' ? 'Local_authentication_facial_recognition' : 'Local_authentication_fingerprint',
  );
}

const findUser = () => store.getState().login.user.id;

/**
 * Has the user choose a passcode, after the present one: it locks the chats of all servers. Rejects when they would rather
 * not, which `force` does not allow.
 */
export async function changePasscode({ force = false, user = findUser() } = {}) {
  const isChange = await hasPasscode();
  // The question would stand before whoever comes next.
  if (findUser() !== user) throw new Cancelled();
  const passcode = await new Promise<string>((submit, reject) =>
    AppEventEmitter.emit('CHANGE_PASSCODE', {
      submit,
      cancel: () => reject(new Cancelled()),
      force,
      isChange,
    }),
  );
  await storePasscode(passcode);
}

/** Has the user choose a passcode where there is none, and then offers biometrics in its place. */
export async function checkHasPasscode({
  force = true,
  serverRecord,
}: {
  force?: boolean;
  serverRecord: ServerRecord;
}) {
  const user = findUser();
  if (await hasPasscode()) return;
  await changePasscode({ force, user });
  await updateLock(serverRecord, { biometry: await biometryAuth(true) });
}

/** Answers whether biometrics stood in for the passcode. */
async function ask(record: ServerRecord): Promise<boolean> {
  if (await hasPasscode()) {
    const hasBiometry = Boolean(record.biometry && (await biometrics.findKind()));
    return new Promise((submit) => AppEventEmitter.emit('LOCAL_AUTHENTICATE', { submit, hasBiometry }));
  }
  // One that can't be stored is asked for again the next time.
  await checkHasPasscode({ serverRecord: record }).catch(logError);
  return false;
}

/** Hears when the user passes the lock in another page, or in the share window: what is open there may be seen here too. */
function followOtherPages(record: ServerRecord, hasLeft: Promise<void>) {
  let subscription: { unsubscribe(): void } | undefined;
  let hasEnded = false;
  const passed = new Promise<boolean>((resolve) => {
    const begin = async () => {
      await Promise.all([hasLeft, keepDueLocks()]);
      if (hasEnded) return;
      const before = Number(record.lastLocalAuthenticatedSession);
      const check = async () => {
        const last = Number(record.lastLocalAuthenticatedSession);
        // Without any time the lock is that of somebody else, who has just logged in there.
        const isPassed = last && last !== before && !isDue(record);
        // Where a passcode has yet to be chosen, the others only say when the user left their chats for that. Biometrics
        // may have opened the lock there, which they don't for every server.
        if (isPassed && (await hasPasscode())) resolve(Boolean(record.biometry));
      };
      subscription = record.observe().subscribe(() => void check());
    };
    void begin();
  });
  const end = () => {
    hasEnded = true;
    subscription?.unsubscribe();
  };
  return { passed, end };
}

/** Answers whether biometrics stood in for the passcode. Rejects when the lock is lifted. */
async function askToUnlock(record: ServerRecord, lifted: Promise<never>): Promise<boolean> {
  // Those of another server may still be in front.
  const hasLeft = leaveChats();
  store.dispatch(setLocalAuthenticated(false));
  system.hideSplash();
  const others = followOtherPages(record, hasLeft);
  const isRecognised = await Promise.race([ask(record), others.passed, lifted]).finally(() => {
    others.end();
    store.dispatch(setLocalAuthenticated(true));
  });
  await resetAttempts().catch(logError);
  return isRecognised;
}

type Unlocking = { server: string; passed: Promise<boolean>; lift(): void };

let unlocking: Unlocking | undefined;

function beginUnlocking(record: ServerRecord): Unlocking {
  let lift!: () => void;
  const lifted = new Promise<never>((_, reject) => (lift = () => reject(new Cancelled())));
  const passed = askToUnlock(record, lifted).finally(() => {
    unlocking = undefined;
  });
  return { server: record.id, passed, lift };
}

/** Whoever waits for the lock is let in with it, by biometrics only to servers that may be opened so. */
async function unlock(record: ServerRecord): Promise<void> {
  unlocking ??= beginUnlocking(record);
  const { server, passed } = unlocking;
  const isOpen = await passed.then(
    (isRecognised) => !isRecognised || record.biometry,
    (error) => {
      if (server === record.id) throw error;
      // Nobody has shown to be the user, and another server is waiting.
      return false;
    },
  );
  if (!isOpen) await unlock(record);
}

/**
 * Takes away a server's lock that waits for the user, once the session and the chats behind it are gone: it would keep whoever
 * comes next from the login. Who waits to be let in there is turned away.
 */
export function liftLock(server: string) {
  if (unlocking?.server === server) unlocking.lift();
}

/** Keeps how a server's chats are locked. Whoever chooses that has just shown to be the user. */
export async function saveScreenLock(
  record: ServerRecord,
  change: Partial<Pick<ServerRecord, 'autoLock' | 'autoLockTime' | 'biometry'>>,
) {
  logEvent(events.SLC_SAVE_SCREEN_LOCK);
  // On the way to a server, its settings can be on screen before its lock is.
  if (getEntered()?.id !== record.id) return;
  // At once with the choice: noted after it, a time away that began meanwhile would be forgotten.
  await updateLock(record, { ...change, lastLocalAuthenticatedSession: new Date() });
}

/**
 * Answers once the user may see the chats of a server: after the lock, where the server or the user wants one and the user
 * has been away for long enough.
 */
export async function localAuthenticate(server: string): Promise<void> {
  // On the way back nothing is waited for: the chats would be seen before the lock.
  const entered = getEntered();
  const isKnown = entered?.id === server && entered.syncStatus !== 'deleted';
  const record = isKnown ? entered : await findServerRecord(server);
  if (!record) throw new Error('There is no such server');
  const isLocked = record.autoLock && (isDue(record) || !(await hasPasscode()));
  if (isLocked) await unlock(record);

  const { app, server: current } = store.getState();
  // The user may have gone on to another server meanwhile. The share window names none here.
  const isCurrent = !current.server || current.server === server;
  // A connection may be renewed while the user is away.
  const isHere = isCurrent && app.foreground;
  if (isCurrent) enterChats(record, isHere);
  // To some phones the app is in the background while they recognise their user.
  if (record.autoLock && (isHere || isLocked)) await notePassed(record);
}
