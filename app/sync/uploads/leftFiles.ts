import { findDatabases } from '@/database';
import { isRecord } from '@/lib/shapes';
import { files } from '@/platform/files';
import { shareBridge } from '@/platform/shareBridge';

import { findAllNotes } from '../messages/instantNotes';

/** The paths of all files that somebody may still send. Rejects where that can't be told. */
async function findUsed(): Promise<string[]> {
  const shared = await shareBridge.findFiles();
  // Before the rows: another page may just be making one of a note.
  const noted = findAllNotes().flatMap((written) =>
    isRecord(written) && isRecord(written.file) ? String(written.file.path) : [],
  );
  const databases = await findDatabases();
  const rows = await Promise.all(
    databases.map(async (database) => {
      if (await database.isOfLaterRelease()) throw new Error('Files may be used in ways unknown here');
      return database.get('uploads').query().fetchIds();
    }),
  );
  return [...shared, ...noted, ...rows.flat()];
}

/** Removes files that were chosen and not sent before their page ended. */
export async function removeLeftFiles() {
  await shareBridge.forgetOld();
  await files.removeLeft(findUsed);
}
