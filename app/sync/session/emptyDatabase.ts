import { getDatabase, type UploadRecord } from '@/database';
import { logError } from '@/lib/log';
import { files } from '@/platform/files';
import { mediaCache } from '@/platform/mediaCache';

/** Removes all that was stored of a server, with the files that waited to be sent and those played. */
export async function emptyDatabase(server: string): Promise<void> {
  const database = getDatabase(server);
  const unsent = await database.get<UploadRecord>('uploads').query().fetchIds();
  await database.write(() => database.unsafeResetDatabase());
  await Promise.all([mediaCache.clear(), ...unsent.map((path) => files.remove(path))]).catch(logError);
}
