import type { SqliteConnection, SqliteRow } from './driver.types';

/** What SQLite says of a file that is none of its own any more, as after a failure of the device. */
const DAMAGED = /not a database|malformed/i;

export const isDamaged = (error: unknown) => error instanceof Error && DAMAGED.test(error.message);

/** In pages: what is checked whole at each start, as the list of servers, without which the app shows nothing. */
const SMALL = 250;

/** Fails where a file is damaged: of a large one it sees only the beginning. */
export async function checkFile(run: (sql: string) => Promise<SqliteRow[]>) {
  await run('select count(*) from sqlite_master');
  const [size] = await run('pragma page_count');
  if (Number(size?.page_count) > SMALL) return;
  const [check] = await run('pragma quick_check(1)');
  if (check?.quick_check !== 'ok') throw new Error(`malformed: ${check?.quick_check}`);
}

const LACKS_TABLE = /no such table/i;

/** Whether this error of an open file means that there is none any more: a single statement may fail on a sound one. */
async function isLost({ run }: SqliteConnection, error: unknown): Promise<boolean> {
  if (!(error instanceof Error)) return false;
  // A browser may look for the file each time anew.
  if (error.name === 'NotFoundError') return true;
  if (!isDamaged(error) && !LACKS_TABLE.test(error.message)) return false;
  try {
    const [row] = await run('select count(*) as tables from sqlite_master');
    return !row?.tables;
  } catch (again) {
    return isDamaged(again);
  }
}

/** The same connection, which hands `onLost` its errors once its file is gone. */
export function watchFile(
  connection: SqliteConnection,
  onLost: (error: unknown) => Promise<never>,
): SqliteConnection {
  const watch = <T>(work: Promise<T>) =>
    work.catch(async (error) => {
      if (await isLost(connection, error)) return onLost(error);
      throw error;
    });
  return {
    run: (...args) => watch(connection.run(...args)),
    batch: (...args) => watch(connection.batch(...args)),
  };
}
