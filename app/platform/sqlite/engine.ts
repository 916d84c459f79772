import * as SQLite from '@journeyapps/wa-sqlite';
import type { Base } from '@journeyapps/wa-sqlite/src/VFS.js';

import { checkFile, isDamaged } from './damage';
import type { BatchOptions, SqliteRow, SqliteStatement, SqliteValue } from './driver.types';
import { PRAGMAS } from './pragmas';

type Handle = number;

/** The engine takes booleans too, only its types don't say so. */
const toArguments = (values: SqliteValue[]) => values as SQLiteCompatibleType[];

// With the ending of a journal: what file systems take.
const LONGEST_NAME = 255;

const BUSY_ATTEMPTS = 100;
const BUSY_PAUSE = 10;

/** Another page may take the file at the moment it was to be ours. Nothing has been done then: it is tried again. */
async function whenFree<T>(work: () => Promise<T>): Promise<T> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await work();
    } catch (error) {
      if ((error as { code?: number }).code !== SQLite.SQLITE_BUSY || attempt === BUSY_ATTEMPTS) throw error;
      await new Promise((resolve) => setTimeout(resolve, BUSY_PAUSE));
    }
  }
}

/**
 * Puts an empty file in the place of a damaged one, which would else keep the app closed for good. Another page may have
 * done so already: then there is no damage any more.
 */
export type Repair = (name: string, findDamage: () => Promise<boolean>) => Promise<void>;

/** Where the engine keeps its files. */
export type FileSystem = Base & {
  /** Whether this error means that all files were closed under the engine, which can't open them again itself. */
  hasLostFiles?(error: unknown): boolean;
};

export type Engine = ReturnType<typeof createEngine>;

/**
 * SQLite compiled for the browser, and the files it works on. It does one thing at a time: whoever uses it has to wait
 * for each answer.
 */
export function createEngine(sqlite: object, files: FileSystem, repair: Repair) {
  files.mxPathname = LONGEST_NAME;
  const api = SQLite.Factory(sqlite);
  api.vfs_register(files, true);

  async function runNow(handle: Handle, sql: string, args: SqliteValue[] = []): Promise<SqliteRow[]> {
    const rows: SqliteRow[] = [];
    for await (const statement of api.statements(handle, sql)) {
      api.bind_collection(statement, toArguments(args));
      const names = api.column_names(statement);
      while ((await api.step(statement)) === SQLite.SQLITE_ROW) {
        const values = api.row(statement) as SqliteValue[];
        rows.push(Object.fromEntries(names.map((name, index) => [name, values[index]!])));
      }
    }
    return rows;
  }

  async function run(handle: Handle, sql: string, args?: SqliteValue[], second?: string) {
    const rows = await whenFree(() => runNow(handle, sql, args));
    return second ? rows.concat(await whenFree(() => runNow(handle, second))) : rows;
  }

  async function prepare(handle: Handle, sql: string): Promise<number> {
    for await (const statement of api.statements(handle, sql, { unscoped: true })) return statement;
    throw new Error('A statement was expected');
  }

  async function write(handle: Handle, statements: SqliteStatement[]) {
    // The same few statements take turns when messages of several kinds are stored.
    const prepared = new Map<string, number>();
    try {
      for (const [sql, argumentSets] of statements) {
        const statement = prepared.get(sql) ?? (await prepare(handle, sql));
        prepared.set(sql, statement);
        for (const args of argumentSets) {
          api.bind_collection(statement, toArguments(args));
          await api.step(statement);
          await api.reset(statement);
        }
      }
    } finally {
      for (const statement of prepared.values()) await api.finalize(statement);
    }
  }

  async function open(name: string): Promise<Handle> {
    const handle = await api.open_v2(name);
    try {
      await run(handle, PRAGMAS);
      await checkFile((sql) => run(handle, sql));
      return handle;
    } catch (error) {
      await api.close(handle);
      throw error;
    }
  }

  const findDamage = async (name: string) => {
    try {
      await api.close(await open(name));
      return false;
    } catch (error) {
      return isDamaged(error);
    }
  };

  return {
    async open(name: string): Promise<Handle> {
      try {
        return await open(name);
      } catch (error) {
        if (!isDamaged(error)) throw error;
        await repair(name, () => findDamage(name));
        return open(name);
      }
    },

    hasLostFiles: (error: unknown) => files.hasLostFiles?.(error) ?? false,

    run,

    async batch(handle: Handle, statements: SqliteStatement[], { onlyAtVersion }: BatchOptions = {}) {
      await run(handle, 'begin immediate');
      try {
        if (onlyAtVersion !== undefined) {
          const [row] = await run(handle, 'pragma user_version');
          if (row?.user_version !== onlyAtVersion) {
            await run(handle, 'rollback');
            return false;
          }
        }
        await write(handle, statements);
        await run(handle, 'commit');
        return true;
      } catch (error) {
        // Some failures have rolled back by themselves: the first error is the one to tell.
        await run(handle, 'rollback').catch(() => {});
        throw error;
      }
    },
  };
}
