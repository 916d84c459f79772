import type { Database } from '@nozbe/watermelondb';

import { findRecord, type MessageRecord, type ThreadMessageRecord, type ThreadRecord } from '@/database';

const TABLES = ['messages', 'thread_messages', 'threads'];

/** A message wherever it is stored: in its room, in its thread and among the room's threads. */
export async function findCopies(database: Database, id: string): Promise<MessageRecord[]> {
  const found = await Promise.all(
    TABLES.map((table) =>
      findRecord(database.get<MessageRecord | ThreadMessageRecord | ThreadRecord>(table), id),
    ),
  );
  // What is changed in all of them at once is what they have in common.
  return found.filter((record) => record !== null) as MessageRecord[];
}
