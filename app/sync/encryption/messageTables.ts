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

/** Wherever messages of these ids are stored. */
export async function findRows({ database }: ServerContext, ids: string[]): Promise<Stored[]> {
  const isWanted = Q.where('id', Q.oneOf(ids));
  const rows = await Promise.all(
    TABLES.map(([table]) => database.get<Stored>(table).query(isWanted).fetch()),
  );
  return rows.flat();
}
