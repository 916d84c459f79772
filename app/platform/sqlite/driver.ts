import { Directory, Paths } from 'expo-file-system';
import { deleteDatabaseAsync, openDatabaseAsync, type SQLiteStatement } from 'expo-sqlite';
import { AppState } from 'react-native';

import { inOrder } from '../inOrder';
import { sharedFolder } from '../sharedFolder';
import { beforeSuspension } from './beforeSuspension';
import { checkFile, isDamaged } from './damage';
import type { SqliteDriver, SqliteRow } from './driver.types';
import { PRAGMAS } from './pragmas';

// The share window may be writing at the same time.
const BUSY_TIMEOUT = 5000;

/** Between two looks at whether it has written, beside the one as its user comes back from it. */
const LOOK_PAUSE = 10_000;

const FOLDER = 'SQLite';
// A path, where everybody else takes an address.
const folder =
  sharedFolder && decodeURIComponent(new Directory(sharedFolder, FOLDER).uri.replace('file://', ''));

/** Beside the files lie their journals. */
const ENDING = '.db';

async function openFile(name: string) {
  const database = await openDatabaseAsync(name, undefined, folder);
  try {
    await database.execAsync(`pragma busy_timeout = ${BUSY_TIMEOUT}; pragma journal_mode = wal; ${PRAGMAS}`);
    // Until then the file may still hold what was deleted before the app's last end.
    await database.execAsync('pragma wal_checkpoint(truncate)');
    await checkFile((sql) => database.getAllAsync<SqliteRow>(sql));
    return database;
  } catch (error) {
    await database.closeAsync().catch(() => {});
    throw error;
  }
}

export const sqliteDriver: SqliteDriver = {
  list: async () =>
    new Directory(sharedFolder ?? Paths.document, FOLDER)
      .list()
      .flatMap(({ name }) => (name.endsWith(ENDING) ? name : [])),

  async open(name, onNotice) {
    if (sharedFolder) await beforeSuspension();
    const database = await openFile(name).catch(async (error) => {
      if (!isDamaged(error)) throw error;
      // It would keep the app closed for good.
      await deleteDatabaseAsync(name, folder);
      return openFile(name);
    });
    const inTurn = inOrder();
    const runInOrder = <T>(job: () => Promise<T>) =>
      inTurn(async () => {
        if (sharedFolder) await beforeSuspension();
        return job();
      });

    // It changes with what others write, not with what is written here.
    const readVersion = async () =>
      (await database.getFirstAsync<SqliteRow>('pragma data_version'))?.data_version;
    const watch = async (tell: () => void) => {
      let known = await readVersion();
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
      run: (sql, args = []) => runInOrder(() => database.getAllAsync<SqliteRow>(sql, args)),

      batch: (statements, { onlyAtVersion } = {}) =>
        runInOrder(async () => {
          const prepared = new Map<string, SQLiteStatement>();
          await database.execAsync('begin immediate');
          try {
            if (onlyAtVersion !== undefined) {
              const row = await database.getFirstAsync<SqliteRow>('pragma user_version');
              if (row?.user_version !== onlyAtVersion) {
                await database.execAsync('rollback');
                return false;
              }
            }
            for (const [sql, argumentSets] of statements) {
              const statement = prepared.get(sql) ?? (await database.prepareAsync(sql));
              prepared.set(sql, statement);
              for (const args of argumentSets) await statement.executeAsync(args);
            }
            await database.execAsync('commit');
            return true;
          } catch (error) {
            // Some failures have rolled back by themselves: the first error is the one to tell.
            await database.execAsync('rollback').catch(() => {});
            throw error;
          } finally {
            for (const statement of prepared.values()) await statement.finalizeAsync().catch(() => {});
          }
        }),
    };
  },
};
