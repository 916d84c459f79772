import { Q } from '@nozbe/watermelondb';

import type { MessageRecord, ThreadMessageRecord, ThreadRecord } from '@/database';

import type { ServerContext } from '../context';

export type Stored = MessageRecord | ThreadRecord | ThreadMessageRecord;

/** The tables that hold messages, with their columns for the room's id. */
export const TABLES = [
  ['messages', 'rid'],
  ['threads', 'rid'],
  ['thread_messages', 'subscription_id'],
] as const;

/** The messages of these ids wherever they are stored: in their room, in their thread and among the room's threads. */
export async function findCopies({ database }: ServerContext, ids: string[]): Promise<Stored[]> {
  const isWanted = Q.where('id', Q.oneOf(ids));
  const rows = await Promise.all(TABLES.map(([table]) => database.get(table).query(isWanted).fetch()));
  return rows.flat();
}
