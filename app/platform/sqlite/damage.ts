import type { SqliteRow } from './driver.types';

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
