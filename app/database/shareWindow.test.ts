/** @jest-environment node */
import { Q } from '@nozbe/watermelondb';
import { AppState } from 'react-native';

import { OfflineDatabase } from './OfflineDatabase';
import { MessageRecord, SubscriptionRecord, ThreadMessageRecord, UploadRecord } from './records';
import { appMigrations } from './schema/appMigrations';
import { appSchema } from './schema/appSchema';
import { SqliteAdapter } from './SqliteAdapter';
import { watchQuery } from './watchQuery';
import { prepareCreate, saveBatch } from './writing';

/** What is done with the files. */
const mockSteps: string[] = [];

// The phones' own driver, on the engine that runs here.
jest.mock('@/platform/sqlite/driver', () => jest.requireActual('@/platform/sqlite/driver.ts'));
jest.mock('@/platform/sharedFolder', () => ({ sharedFolder: {} }));
jest.mock('expo-file-system', () => ({
  Directory: class {
    uri = 'file:///shared/SQLite';
  },
}));
// `mockSteps` can be used in here because of its prefix: Jest lifts these calls above the imports
// and refuses factories that name other outside variables.
jest.mock('expo-sqlite', () => ({
  openDatabaseAsync: async (name: string) => {
    const { sqliteDriver } = jest.requireActual('@/platform/sqlite/node/driver');
    const { run } = await sqliteDriver.open(name, () => {});
    mockSteps.push('open');
    return {
      closeAsync: async () => void mockSteps.push('close'),
      execAsync(sql: string) {
        // Noted before it runs, so a step in the list was begun; whether it went through shows in
        // the result of the write.
        mockSteps.push(sql);
        return run(sql);
      },
      getAllAsync: run,
      // No row gives null, as in expo-sqlite, not undefined.
      getFirstAsync: async (sql: string) => (await run(sql))[0] ?? null,
      prepareAsync: async (sql: string) => ({
        // Statements with arguments are not noted, nor is what `getAllAsync` reads: the steps hold
        // openings, closings and the SQL given to `execAsync`.
        executeAsync: (args: unknown[]) => run(sql, args),
        finalizeAsync: async () => {},
      }),
    };
  },
}));

// The driver looks for others' writes for as long as the process lives.
const looks: (() => void)[] = [];
// Collected instead of timed, so that a test decides when to look and no timer keeps Jest alive.
// Imports run before this line: it catches only intervals that are set later.
globalThis.setInterval = ((look: () => void) => looks.push(look)) as never;

/**
 * Tells those who listen by now; a listener added later misses it, so open the databases first.
 */
const moveTo = (state: string) =>
  jest.mocked(AppState.addEventListener).mock.calls.forEach(([, listener]) => listener(state as never));

/** The app and its share window each have records of their own. */
function openPage(dbName: string) {
  const database = new OfflineDatabase({
    adapter: new SqliteAdapter({ dbName, schema: appSchema, migrations: appMigrations }),
    modelClasses: [SubscriptionRecord, MessageRecord, ThreadMessageRecord, UploadRecord],
  });
  return { database, uploads: database.get('uploads') };
}

const until = async (isSo: () => unknown) => {
  // Has no end of its own: what never comes true runs into Jest's time limit for the test.
  while (!isSo()) await new Promise((resolve) => setTimeout(resolve, 20));
};

test('an open room sees an upload of the share window come, go on and end', async () => {
  const [app, window] = [openPage('room.db'), openPage('room.db')];
  // Undefined until the first answer, so that an empty list counts as one.
  let seen: number[] | undefined;
  const stop = watchQuery(app.uploads.query(Q.where('rid', 'r1')), ['progress'], {
    onRows: (rows) => (seen = rows.map(({ progress }) => progress)),
    onError: (error) => {
      throw error;
    },
  });
  // The first answer must be in before the write, or it could already hold the upload and the look
  // afterwards would prove nothing.
  await until(() => seen);
  await saveBatch(window.database, () => [
    prepareCreate(window.uploads, 'f1', (row) => {
      row.subscription.id = 'r1';
      row.progress = 10;
    }),
  ]);
  // Two occasions to look are tried: coming to the front, for the new row and its end, and the
  // interval, for the progress between them.
  moveTo('active');
  await until(() => seen![0] === 10);
  const row = await window.uploads.find('f1');
  await window.database.write(() => row.update(() => void (row.progress = 60)));
  looks.forEach((look) => look());
  await until(() => seen![0] === 60);
  await window.database.write(() => row.destroyPermanently());
  moveTo('active');
  await until(() => seen!.length === 0);
  stop();
});

test('a write that would begin late in the background waits for the return', async () => {
  const { database, uploads } = openPage('suspended.db');
  const add = (id: string) => saveBatch(database, () => [prepareCreate(uploads, id, () => {})]);
  await add('in front');
  moveTo('background');
  // Leaving alone holds nothing back: this write has to finish, or the test would hang here.
  await add('while leaving');

  const now = Date.now();
  // Puts the write five seconds after the leaving without waiting for them. Timers don't go by
  // `Date.now`, so the pause below is a real one.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(now + 5000);
  let isStored = false;
  const late = add('late').then(() => (isStored = true));
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(isStored).toBe(false);
  moveTo('active');
  await late;
  clock.mockRestore();
  // The two early ones and the late one: held back, it was neither lost nor stored twice.
  expect(await uploads.query().fetchCount()).toBe(3);
});

test('a restart waits for the write that is under way, and later ones wait for a restart that fails', async () => {
  const { restDatabases, sqliteDriver } = jest.requireActual('@/platform/sqlite/driver.ts');
  const file = await sqliteDriver.open('restart.db');
  await file.run('create table "t" ("x")');
  // Two rows a call, so that the two calls of this test leave 4.
  const add = () => file.batch([['insert into "t" values (?)', [[1], [2]]]]);

  mockSteps.length = 0;
  // Not awaited, since it has to be under way when the restart is asked for.
  const begun = add();
  const goOn = await restDatabases();
  expect(await begun).toBe(true);
  expect(mockSteps).toContain('commit');
  expect(mockSteps.at(-1)).toBe('close');

  const late = add();
  await new Promise((resolve) => setTimeout(resolve, 100));
  // Had the late write reached the file, an opening or its SQL would be the last step.
  expect(mockSteps.at(-1)).toBe('close');
  // Lets the waiting write go on, as after a restart that didn't happen.
  goOn();
  expect(await late).toBe(true);
  expect(await file.run('select count(*) as "count" from "t"')).toEqual([{ count: 4 }]);
});
