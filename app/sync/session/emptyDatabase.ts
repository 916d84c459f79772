import { Q } from '@nozbe/watermelondb';

import { getDatabase, type ServerDatabase } from '@/database';
import { logError } from '@/lib/log';
import { files } from '@/platform/files';
import { mediaCache } from '@/platform/mediaCache';

import { removeLeftFiles, stopUpload } from '../uploads';
import { fetchUnsent } from './findUnsent';

/** They tell of the server, whoever is logged in. All other tables hold somebody's chats. */
const SERVER_TABLES = ['settings', 'permissions', 'roles', 'custom_emojis', 'slash_commands'];

/**
 * As of a new room: what is removed with the others' messages is asked for again. Nothing of theirs stays in clear, and a key
 * that this room has no more keeps nobody from seeing that the next one is new.
 */
const AS_NEW = {
  last_open: null,
  last_thread_sync: null,
  last_message: null,
  own_changed_at: null,
  shared_changed_at: null,
  e2e_key: null,
  former_e2e_key: null,
};

/** With the records go the files that waited to be sent and those played. */
async function removeWithFiles(database: ServerDatabase, remove: () => Promise<void>, wasUsed = true) {
  const unsent = await database.get('uploads').query().fetchIds();
  unsent.forEach(stopUpload);
  await remove();
  const removed = unsent.map((path) => files.remove(path));
  await Promise.all([wasUsed && mediaCache.clear(), ...removed]).catch(logError);
  await removeLeftFiles().catch(logError);
}

/** Removes all that was stored of a server, with the files that waited to be sent and those played. */
export async function emptyDatabase(server: string): Promise<void> {
  const database = getDatabase(server);
  await removeWithFiles(database, () => database.write(() => database.unsafeResetDatabase()));
}

/** What was typed and not sent. Nobody else has it. */
async function findTyped(database: ServerDatabase) {
  const hasDraft = Q.where('draft_message', Q.notEq(null));
  const [unsent, ...rooms] = await Promise.all([
    fetchUnsent(database),
    database.get('subscriptions').query(hasDraft).fetch(),
    database.get('rooms').query(hasDraft).fetch(),
  ]);
  const ids: Record<string, string[]> = {};
  for (const { table, id } of unsent.flat()) (ids[table] ??= []).push(id);
  return { ids, rows: rooms.flat().map(({ table, _raw }) => ({ table, row: { ..._raw, ...AS_NEW } })) };
}

/** Removes of the records what the server can give again. */
export async function emptyCache(server: string): Promise<void> {
  const database = getDatabase(server);
  await database.write(async () => {
    // A broken database must not keep from emptying it.
    const typed = (await findTyped(database).catch(logError)) ?? {};
    await database.unsafeResetDatabase(typed);
  });
  await removeLeftFiles().catch(logError);
}

/** Removes somebody's chats and makes room for another person's. */
export async function replaceChats(database: ServerDatabase, person: string): Promise<void> {
  // Whoever adds a workspace goes on with the pictures of the others.
  const hasRooms = (await database.get('subscriptions').query().fetchCount()) > 0;
  await removeWithFiles(database, () => database.nameOwner(person, { tables: SERVER_TABLES }), hasRooms);
}
