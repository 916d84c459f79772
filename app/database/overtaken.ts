import type { BatchOperation } from '@nozbe/watermelondb/adapters/type';
import type { RawRecord } from '@nozbe/watermelondb/RawRecord';

import type { SqliteStatement, SqliteValue } from '@/platform/sqlite/driver.types';

/** Another page has just stored news of the same room. By the time this is thrown the records here have them too. */
export class Overtaken extends Error {
  constructor() {
    super('Another page was faster');
  }
}

type Room = { own_changed_at?: SqliteValue; shared_changed_at?: SqliteValue } | undefined;
const timesOf = (row: RawRecord | undefined) => {
  const { own_changed_at = null, shared_changed_at = null } = (row as Room) ?? {};
  return [own_changed_at, shared_changed_at];
};

/** All rooms in one go: a phone has every run of a statement cross over to native code. */
const REQUIRE_TIMES =
  `insert into "local_storage" ("key", "value") select 'overtaken', null ` +
  `from json_each(?) as "known" cross join "subscriptions" on "subscriptions"."id" = json_extract("known"."value", '$[0]') ` +
  `where "own_changed_at" is not json_extract("known"."value", '$[1]') ` +
  `or "shared_changed_at" is not json_extract("known"."value", '$[2]')`;

/**
 * For news of rooms, which were weighed against what this page knew of them. Should the file have others by now, this breaks a
 * rule of the table, and the transaction fails.
 */
export function requireKnown(
  operations: BatchOperation[],
  findFormer: (table: string, id: string) => RawRecord | undefined,
): SqliteStatement[] {
  const known: SqliteValue[][] = [];
  for (const [type, table, target] of operations) {
    if (table !== 'subscriptions' || (type !== 'update' && type !== 'create')) continue;
    const row = target as RawRecord;
    const former = timesOf(type === 'update' ? findFormer(table, row.id) : undefined);
    if (timesOf(row).join() !== former.join()) known.push([row.id, ...former]);
  }
  return known.length ? [[REQUIRE_TIMES, [[JSON.stringify(known)]]]] : [];
}

export const isOvertaken = (error: unknown) =>
  error instanceof Error && error.message.includes('local_storage.value');
