import type { AppSchema, RawRecord } from '@nozbe/watermelondb';

import type { BatchOperation } from '@nozbe/watermelondb/adapters/type';

import type { SqliteConnection, SqliteStatement } from '@/platform/sqlite/driver.types';

import { encodeBatch } from './encodeBatch';

/** What stays when a database is emptied. */
export type Kept = {
  /** Of these tables everything. */
  tables?: string[];
  /** Of all others these rows, as they are stored. */
  ids?: Record<string, string[]>;
  /** These in the place of what is stored of them. */
  rows?: { table: string; row: RawRecord }[];
};

/**
 * All that hold something, whichever release made them. What a virtual table keeps in others goes with it; it may follow the
 * changes of ordinary ones, and so comes after them.
 */
export async function findTables(connection: SqliteConnection): Promise<string[]> {
  const tables = await connection.run('pragma table_list');
  const find = (wanted: string) =>
    tables.flatMap(({ schema, type, name }) =>
      schema === 'main' && type === wanted && !String(name).startsWith('sqlite_') ? String(name) : [],
    );
  return [...find('table'), ...find('virtual')];
}

/**
 * Removes what is not to be kept. The tables stay: they may be those of a later release, whose pages need them as they are, and
 * which has chats in more of them than this one knows. Kept rows go and come back, for whatever follows their table.
 */
export async function encodeEmptying(
  connection: SqliteConnection,
  schema: AppSchema,
  { tables = [], ids = {}, rows = [] }: Kept,
): Promise<SqliteStatement[]> {
  const emptied = (await findTables(connection)).filter((table) => !tables.includes(table));
  const created = rows.map(({ table, row }): BatchOperation => ['create', table, row]);
  return [
    ...Object.entries(ids).map(([table, kept]): SqliteStatement => [
      `create temp table "kept_${table}" as select * from "${table}" where "id" in (select value from json_each(?))`,
      [[JSON.stringify(kept)]],
    ]),
    ...emptied.map((table): SqliteStatement => [`delete from "${table}"`, [[]]]),
    ...Object.keys(ids).flatMap((table): SqliteStatement[] => [
      [`insert into "${table}" select * from "kept_${table}"`, [[]]],
      [`drop table "kept_${table}"`, [[]]],
    ]),
    ...encodeBatch(created, schema),
  ];
}

/** In pages of 4 KB: less room isn't worth writing all that is left anew, and more than that would take a while. */
const LEAST_FREE = 250;
const MOST_LEFT = 1000;

const FIND_SPACE = `select * from pragma_page_count, pragma_freelist_count, pragma_user_version`;

/**
 * A file stays as large as it was when it is emptied: this makes it small. It is left to a later release to do so with its own,
 * which may go by the numbers of rows that change.
 */
export async function giveSpaceBack({ run }: SqliteConnection, { version }: AppSchema): Promise<void> {
  const [space] = await run(FIND_SPACE);
  const free = Number(space!.freelist_count);
  const left = Number(space!.page_count) - free;
  if (free < LEAST_FREE || left > MOST_LEFT || Number(space!.user_version) > version) return;
  await run('vacuum');
  // Phones write it beside the file first.
  await run('pragma wal_checkpoint(truncate)');
}
