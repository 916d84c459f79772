import { Directory, Paths } from 'expo-file-system';
import {
  deleteDatabaseAsync,
  openDatabaseAsync,
  type SQLiteDatabase,
  type SQLiteStatement,
} from 'expo-sqlite';
import { AppState } from 'react-native';

import { inOrder } from '../inOrder';
import { sharedFolder } from '../sharedFolder';
import { beforeSuspension } from './beforeSuspension';
import { checkFile, isDamaged } from './damage';
import type { SqliteDriver, SqliteRow } from './driver.types';
import { PRAGMAS } from './pragmas';

// The share window may be writing at the same time.
const BUSY_TIMEOUT = 5000;

/** Nobody is kept waiting for a restart by more than a write that waits for the share window. */
const LONGEST_CLOSING = BUSY_TIMEOUT + 1000;

/** Between two looks at whether it has written, beside the one as its user comes back from it. */
const LOOK_PAUSE = 10_000;

const FOLDER = 'SQLite';
// A path, where everybody else takes an address.
const folder =
  sharedFolder && decodeURIComponent(new Directory(sharedFolder, FOLDER).uri.replace('file://', ''));

/** Beside the files lie their journals. */
const ENDING = '.db';

/** Each closes a file once what was asked of it before is done. */
const closers = new Set<() => Promise<void>>();

/** Until its end no file is opened. */
let rest: Promise<void> | undefined;

/**
 * Has the files rest for a restart, or for the end of the share window; answers what ends that. Android leaves open what its
 * script leaves behind: a write that was under way would keep the file locked until the phone ends the app.
 */
export async function restDatabases(): Promise<() => void> {
  let goOn!: () => void;
  rest = new Promise((resolve) => (goOn = resolve));
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, LONGEST_CLOSING);
    void Promise.allSettled(Array.from(closers, (close) => close())).then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
  return goOn;
}

const LACKS_ROOM = /disk is full/i;

type OpenFile = (name: string) => Promise<SQLiteDatabase>;

const openFile: OpenFile = async (name) => {
  const database = await openDatabaseAsync(name, undefined, folder);
  try {
    await database.execAsync(`pragma busy_timeout = ${BUSY_TIMEOUT}; pragma journal_mode = wal; ${PRAGMAS}`);
    // Until then the file may still hold what was deleted before the app's last end. It may need room, which reading doesn't.
    await database.execAsync('pragma wal_checkpoint(truncate)').catch((error) => {
      if (!LACKS_ROOM.test(error.message)) throw error;
    });
    await checkFile((sql) => database.getAllAsync<SqliteRow>(sql));
    return database;
  } catch (error) {
    await database.closeAsync().catch(() => {});
    throw error;
  }
};

const openOrReplace: OpenFile = (name) =>
  openFile(name).catch(async (error) => {
    if (!isDamaged(error)) throw error;
    // It would keep the app closed for good.
    await deleteDatabaseAsync(name, folder);
    return openFile(name);
  });

export const sqliteDriver: SqliteDriver = {
  list: async () =>
    new Directory(sharedFolder ?? Paths.document, FOLDER)
      .list()
      .flatMap(({ name }) => (name.endsWith(ENDING) ? name : [])),

  async open(name, onNotice) {
    let database: SQLiteDatabase | undefined;
    const inTurn = inOrder();
    const runInOrder = <T>(job: (opened: SQLiteDatabase) => Promise<T>, openIt = openFile) =>
      inTurn(async () => {
        if (sharedFolder) await beforeSuspension();
        if (!database) await rest;
        database ??= await openIt(name);
        return job(database);
      });
    const close = () =>
      inTurn(async () => {
        const closing = database;
        database = undefined;
        await closing?.closeAsync();
      });
    closers.add(close);
    try {
      await runInOrder(async () => {}, openOrReplace);
    } catch (error) {
      closers.delete(close);
      throw error;
    }

    // It changes with what others write, not with what is written here.
    const readVersion = async (opened: SQLiteDatabase) =>
      (await opened.getFirstAsync<SqliteRow>('pragma data_version'))?.data_version;
    const watch = async (tell: () => void) => {
      let known = await runInOrder(readVersion);
      let looking: Promise<void> | undefined;
      const look = async () => {
        const version = await runInOrder(readVersion);
        if (version !== known) tell();
        known = version;
      };
      const lookNow = () => {
        looking ??= look()
          .catch(() => {})
          .finally(() => (looking = undefined));
      };
      setInterval(lookNow, LOOK_PAUSE);
      AppState.addEventListener('change', (state) => state === 'active' && lookNow());
    };
    if (onNotice) await watch(onNotice);

    return {
      run: (sql, args = [], second) =>
        runInOrder(async (opened) => {
          const rows = await opened.getAllAsync<SqliteRow>(sql, args);
          return second ? rows.concat(await opened.getAllAsync<SqliteRow>(second)) : rows;
        }),

      batch: (statements, { onlyAtVersion } = {}) =>
        runInOrder(async (opened) => {
          const prepared = new Map<string, SQLiteStatement>();
          await opened.execAsync('begin immediate');
          try {
            if (onlyAtVersion !== undefined) {
              const row = await opened.getFirstAsync<SqliteRow>('pragma user_version');
              if (row?.user_version !== onlyAtVersion) {
                await opened.execAsync('rollback');
                return false;
              }
            }
            for (const [sql, argumentSets] of statements) {
              const statement = prepared.get(sql) ?? (await opened.prepareAsync(sql));
              prepared.set(sql, statement);
              for (const args of argumentSets) await statement.executeAsync(args);
            }
            await opened.execAsync('commit');
            return true;
          } catch (error) {
            // Some failures have rolled back by themselves: the first error is the one to tell.
            await opened.execAsync('rollback').catch(() => {});
            throw error;
          } finally {
            for (const statement of prepared.values()) await statement.finalizeAsync().catch(() => {});
          }
        }),
    };
  },
};
