import { sqliteDriver } from '@/platform/sqlite/driver';
import type { BeginApp, RunInOnePage } from './onePage.types';
import type { SqliteConnection } from './sqlite/driver.types';

/** Longer than the network lets an upload rest: whoever has been silent for this long is at nothing any more. */
const LONGEST_SILENCE = 120_000;
const RENEWAL_PAUSE = 10_000;
const NEXT_TRY = 1000;

const TABLE = `create table if not exists "jobs" ("name" primary key, "job" not null, "page" not null, "seen" not null)`;

// A time far ahead is left from before the clock was set back.
const TAKE = `insert into "jobs" ("name", "job", "page", "seen") values (?, ?, ?, ?)
  on conflict ("name") do update set "job" = excluded."job", "page" = excluded."page", "seen" = excluded."seen"
  where abs(excluded."seen" - "seen") > ${LONGEST_SILENCE}
  returning "name"`;

let page = 'share window';

export const beginApp: BeginApp = () => {
  page = 'app';
};

let opening: Promise<SqliteConnection> | undefined;

async function open() {
  // On iOS the two pages are processes: what both see lies in a file.
  const jobs = await sqliteDriver.open('running-jobs.db');
  await jobs.run(TABLE);
  // There is one app at a time, and this one has begun nothing yet.
  if (page === 'app') {
    const ended = `"page" = ? or abs(? - "seen") > ${LONGEST_SILENCE}`;
    await jobs.run(`delete from "jobs" where ${ended}`, [page, Date.now()]);
  }
  return jobs;
}

function openJobs() {
  opening ??= open().catch((error) => {
    opening = undefined;
    throw error;
  });
  return opening;
}

export const runInOnePage: RunInOnePage = async (name, work) => {
  const jobs = await openJobs();
  const job = `${Date.now()}-${Math.random()}`;
  while (!(await jobs.run(TAKE, [name, job, page, Date.now()])).length) {
    await new Promise((resolve) => setTimeout(resolve, NEXT_TRY));
  }

  // Neither of these two is worth failing for: silence ends the job for the others too.
  const ignoreFailure = () => {};
  let seen = Date.now();
  const goesOn = () => {
    if (Date.now() - seen < RENEWAL_PAUSE) return;
    seen = Date.now();
    jobs.run(`update "jobs" set "seen" = ? where "job" = ?`, [seen, job]).catch(ignoreFailure);
  };
  const timer = setInterval(goesOn, RENEWAL_PAUSE);
  try {
    return await work(goesOn);
  } finally {
    clearInterval(timer);
    await jobs.run(`delete from "jobs" where "job" = ?`, [job]).catch(ignoreFailure);
  }
};
