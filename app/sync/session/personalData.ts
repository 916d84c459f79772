import { DatabaseManager, getDatabase, prepareSave, saveBatch } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { Cancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import {
  E2E_DRAFT_ROOM_KEYS,
  E2E_NEEDS_PASSWORD,
  E2E_PRIVATE_KEY,
  E2E_PUBLIC_KEY,
  E2E_PUBLISHED,
  E2E_RANDOM_PASSWORD_KEY,
  TEAMS_MIGRATION_KEY,
} from '@/lib/storageKeys';
import { shareBridge } from '@/platform/shareBridge';
import { system } from '@/platform/system';
import { store } from '@/store';
import { isLocked } from '@/store/selectors';
import type { User } from '@/store/types';

import { getContext } from '../context';
import { forgetNotes } from '../messages/instantNotes';
import { forgetPasscode } from '../screenLock/forgetPasscode';
import { newLock } from '../settings/serverSettings';
import { emptyDatabase, replaceChats } from './emptyDatabase';
import { finishLogouts, noteEnd } from './endedSessions';
import { findServerRecord, readUserId, removeLogin, storeSession } from './storedSession';
import { getWish, isOvertaken } from './wantedLogin';

// What is stored of a server's chats belongs to one person. Another who logs in there finds nothing of it.

const NOBODY = '';

/** Another page that has logged out took the record along, without which nobody is let in. */
async function renewServerRecord(server: string) {
  const record = await findServerRecord(server);
  const table = DatabaseManager.servers.get('servers');
  await saveBatch(DatabaseManager.servers, () => [
    prepareSave(table, server, record, (row) =>
      Object.assign(row, { roomsUpdatedAt: null }, newLock(server)),
    ),
  ]);
}

export async function removeEncryptionKeys(server: string): Promise<void> {
  const names = [
    E2E_PUBLIC_KEY,
    E2E_PRIVATE_KEY,
    E2E_PUBLISHED,
    E2E_NEEDS_PASSWORD,
    E2E_RANDOM_PASSWORD_KEY,
    E2E_DRAFT_ROOM_KEYS,
  ];
  await Promise.all(names.map((name) => PreferenceStore.removeItem(`${server}-${name}`)));
}

/**
 * Removes a person's session, screen lock, encryption keys, the time of the last rooms, what no page got to store and what
 * other apps have handed over. It may be followed by another, or by the same one where the browser has lost whose it was.
 */
export async function removePerson(server: string, next?: string): Promise<void> {
  forgetNotes(server, next);
  await Promise.all([
    shareBridge.forget().catch(logError),
    removeEncryptionKeys(server),
    PreferenceStore.removeItem(server + TEAMS_MIGRATION_KEY),
    removeLogin(server),
    renewServerRecord(server),
  ]);
  // Last: until then it locks what is removed.
  await forgetPasscode(server).catch(logError);
}

/** Opens a server's database for the user of the stored session, without whatever is another's in it. */
export async function openDataFor(server: string, userId: string): Promise<void> {
  const database = getDatabase(server);
  if (database.person === userId) return;
  try {
    // Earlier releases didn't note it: the chats are those of the stored session.
    if ((await database.readPerson()) === undefined) await database.nameOwner(userId);
  } catch (error) {
    // Where nothing can be stored, the app still shows what comes from the server.
    logError(error);
    return;
  }
  if ((await database.readPerson()) !== userId) await replaceChats(database, userId);
  database.openFor(userId);
}

/** Makes the data of a server that of a user who has just logged in. What a former one left is removed. */
export async function giveDataTo(server: string, user: User): Promise<void> {
  const database = getDatabase(server);
  if (database.person === user.id) return;
  const wish = getWish();
  if (await isOvertaken(server, user.id)) {
    // Nobody will use the session that it has got.
    getContext()?.client.giveUpLogin();
    system.restartApp();
    throw new Cancelled();
  }
  const noted = await database.readPerson();
  const owner = noted ?? (await readUserId(server)) ?? NOBODY;
  // Before the session names another, for an app that ends in between.
  if (noted === undefined) await database.nameOwner(owner);
  // Another page may have logged out and ended before the chats went.
  const hasLeft = !(await findServerRecord(server));
  if (owner !== user.id || hasLeft) {
    // With the stored login goes the last chance to end the session of whoever else was here.
    const ended = (await readUserId(server)) !== user.id && (await noteEnd(server));
    await removePerson(server, user.id);
    // Before the chats go: that has the former one's other pages begin anew, with the session they find.
    await storeSession(server, user);
    if (ended || hasLeft) finishLogouts();
  }
  if (database.person !== undefined) {
    // The former one's work is still under way in this page.
    system.restartApp();
    throw new Cancelled();
  }
  await openDataFor(server, user.id);
  if (owner !== user.id && wish.aborted) {
    // The user has turned back in this moment: the next start must not let them in.
    await removeLogin(server);
    throw new Cancelled();
  }
}

/** Leaves nothing of anybody in a server's database, not even what is still on its way there. */
export async function removeData(server: string): Promise<void> {
  getDatabase(server).end();
  await emptyDatabase(server);
}

/** Hears that the data of the current server were removed or became another person's, in another page. */
export const onDataLost = (begin: () => void) =>
  AppEventEmitter.on('DATA_LOST', ({ database }) => {
    const context = getContext();
    // While the lock of a stored session waits there is no current server yet: it would stay before the next person.
    if (context ? context.database === database : isLocked(store.getState())) begin();
  });
