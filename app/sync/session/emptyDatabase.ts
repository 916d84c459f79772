import { getDatabase, type UploadRecord } from '@/database';
import { logError } from '@/lib/log';
import { files } from '@/platform/files';
import { mediaCache } from '@/platform/mediaCache';

type ServerDatabase = ReturnType<typeof getDatabase>;

/** They tell of the server, whoever is logged in. All other tables hold somebody's chats. */
const SERVER_TABLES = ['settings', 'permissions', 'roles', 'custom_emojis', 'slash_commands'];

/** With the records go the files that waited to be sent and those played. */
async function removeWithFiles(database: ServerDatabase, remove: () => Promise<void>) {
  const unsent = await database.get<UploadRecord>('uploads').query().fetchIds();
  await remove();
  await Promise.all([mediaCache.clear(), ...unsent.map((path) => files.remove(path))]).catch(logError);
}

/** Removes all that was stored of a server, with the files that waited to be sent and those played. */
export async function emptyDatabase(server: string): Promise<void> {
  const database = getDatabase(server);
  await removeWithFiles(database, () => database.write(() => database.unsafeResetDatabase()));
}

/** Removes somebody's chats and makes room for another person's. */
export async function replaceChats(database: ServerDatabase, person: string): Promise<void> {
  const tables = Object.keys(database.schema.tables).filter((table) => !SERVER_TABLES.includes(table));
  await removeWithFiles(database, () => database.nameOwner(person, tables));
}
