/*
 * Plays one browser with several pages inside a Jest run. Platform modules are replaced by mocks
 * that keep their state in one shared object, or in the real database files, while each page gets
 * its own copy of the app's modules. A mock's factory runs as a page loads and binds to the life
 * in `loading`, so that later calls are known to be that page's. Once `endLife` has marked a life
 * as over, its calls hang or do nothing and its locks pass on. Between runs, `emptyBrowser` and
 * `emptyFiles` clear what is shared.
 */
import type { SqliteConnection, SqliteDriver } from '@/platform/sqlite/driver.types';

import * as mockClock from './clock';
import type { Life } from './clock';

// What the pages of one browser share. Each loads the app's modules anew. To be imported before them.

type Lock = { life: Life; start(): void };
type Upload = { path: string; url: string; headers: Record<string, string>; fields: Record<string, string> };

/**
 * Jest lifts `jest.mock` above the imports and lets its factories use outer variables whose names
 * begin with `mock`, hence this name and those of the others below.
 */
const mockBrowser = {
  /** The page whose modules are being loaded. */
  loading: undefined as unknown as Life & { restart?: () => void },
  secrets: new Map<string, string>(),
  notes: new Map<string, string>(),
  followers: [] as { life: Life; prefix: string; onKept: () => void }[],
  /** Names of kept files, by their paths. */
  kept: new Map<string, string>(),
  /** Which page has kept them. */
  keepers: new Map<string, Life>(),
  /** Never set back: a page's modules remember what they have sent. */
  fileCount: 0,
  locks: new Map<string, Lock[]>(),
  errors: new Set<string>(),
  /** How many of the next writes there is no room for. */
  fullFor: 0,
  wasFull: false,
  // Throws until a model of a server is put in its place. The mock of the files looks it up at
  // each call, so pages that are already loaded use the new one too.
  upload: (_life: Life, _request: Upload): { done: Promise<unknown>; cancel(): void } => {
    throw new Error('No server');
  },

  /** A page that has ended is told nothing more. */
  async answer<T>(life: Life, job: () => Promise<T> | T): Promise<T> {
    // Never settles, so that neither what follows an `await` nor a `catch` runs in a page that is
    // gone.
    const forEver = new Promise<never>(() => {});
    if (life.isOver) return forEver;
    try {
      const found = await job();
      // Looked at again, since the page may have ended during the job. What the job did stays
      // done; only its answer is lost.
      return await (life.isOver ? forEver : found);
    } catch (error) {
      if (life.isOver) return forEver;
      throw error;
    }
  },

  lock<T>(life: Life, name: string, job: (goesOn: () => void) => Promise<T>): Promise<T> {
    // The first in a queue holds the lock, and the others wait in the order in which they asked.
    // For a page that is over, the promise stays open.
    return new Promise((resolve, reject) => {
      if (life.isOver) return;
      const queue = mockBrowser.locks.get(name) ?? [];
      mockBrowser.locks.set(name, queue);
      const start = () =>
        void mockClock.live(life, async () => {
          try {
            resolve(await job(() => {}));
          } catch (error) {
            reject(error);
          }
          // `endLife` has already taken this entry out by then. To shift here as well would drop
          // the next page's entry, which may be running.
          if (life.isOver) return;
          queue.shift();
          queue[0]?.start();
        });
      // A length of 1 means that nobody held the lock. It starts in a later turn, so the job never
      // begins inside the call that asks for it.
      if (queue.push({ life, start }) === 1) setImmediate(start);
    });
  },
};

export const browser = mockBrowser;

/** Loaded once: all pages have the same files. */
const mockDriver: { sqliteDriver: SqliteDriver } = jest.requireActual('@/platform/sqlite/driver');

type Hear = (notice: unknown) => void;
type OpenFile = { connection: Promise<SqliteConnection>; pages: Map<Life, Hear> };

/** Each is opened once, however many pages there have been. What one of them stores the others are told of. */
const mockFiles = new Map<string, OpenFile>();

function mockOpen(name: string): OpenFile {
  // The promise is kept rather than the connection, so two pages that open the same file at once
  // share one.
  const file = mockFiles.get(name) ?? { connection: mockDriver.sqliteDriver.open(name), pages: new Map() };
  mockFiles.set(name, file);
  return file;
}

jest.mock('@/platform/sqlite/driver', () => {
  // Read while the factory runs, as `loading` names another page later. The mocks below do the
  // same.
  const life = mockBrowser.loading;
  return {
    sqliteDriver: {
      list: () => mockDriver.sqliteDriver.list(),
      async open(name: string, onNotice: Hear) {
        // The list of servers has one database for all runs: a write without an end would keep the next one out.
        const isEnded = name.startsWith('server-');
        const { connection, pages } = mockOpen(name);
        pages.set(life, onNotice);
        const { run, batch } = await mockClock.counted(() => connection);
        const tellOthers = (notice: unknown) => {
          // Notices arrive in a later turn, by which time the other page may have ended, so that
          // is asked only then. The page that wrote hears nothing.
          for (const [other, hear] of pages)
            if (other !== life) setImmediate(() => other.isOver || mockClock.live(other, () => hear(notice)));
        };
        const store: SqliteConnection['batch'] = async (statements, options) => {
          // With `fullFor` at 2, the next two writes to a server's database throw and the third is
          // stored. `wasFull` stays set until `emptyBrowser`.
          if (isEnded && mockBrowser.fullFor > 0) {
            mockBrowser.fullFor--;
            mockBrowser.wasFull = true;
            throw new Error('disk full');
          }
          const isStored = await batch(statements, options);
          if (isStored && options?.notice !== undefined) tellOthers(options.notice);
          return isStored;
        };
        const ask =
          <Values extends unknown[]>(call: (...values: Values) => Promise<unknown>) =>
          (...values: Values) =>
            isEnded
              ? mockBrowser.answer(life, () => mockClock.counted(() => call(...values)))
              : mockClock.counted(() => call(...values));
        return { run: ask(run), batch: ask(store) };
      },
    },
  };
});

jest.mock('@/platform/onePage', () => {
  const life = mockBrowser.loading;
  return { beginApp() {}, runInOnePage: (name: string, job: never) => mockBrowser.lock(life, name, job) };
});

jest.mock('@/platform/instantStore', () => {
  const life = mockBrowser.loading;
  const { followers, notes } = mockBrowser;
  return {
    instantStore: {
      set(key: string, value: string) {
        if (life.isOver) return;
        notes.set(key, value);
        for (const each of followers) {
          // As with a browser's storage events, the page that writes isn't told itself.
          if (each.life === life || !key.startsWith(each.prefix)) continue;
          setImmediate(() => each.life.isOver || mockClock.live(each.life, each.onKept));
        }
      },
      remove: (key: string) => void (life.isOver || notes.delete(key)),
      find: (prefix: string) =>
        [...notes].filter(([key]) => key.startsWith(prefix)).map(([key, value]) => ({ key, value })),
      follow(prefix: string, onKept: () => void) {
        const follower = { life, prefix, onKept };
        followers.push(follower);
        return () => void followers.splice(followers.indexOf(follower), 1);
      },
    },
  };
});

jest.mock('@/platform/secretStore', () => {
  const life = mockBrowser.loading;
  const { answer, secrets } = mockBrowser;
  return {
    secretStore: {
      get: (key: string) => answer(life, () => secrets.get(key) ?? null),
      set: (key: string, value: string) => answer(life, () => void secrets.set(key, value)),
      remove: (key: string) => answer(life, () => void secrets.delete(key)),
    },
  };
});

jest.mock('@/platform/files', () => {
  const life = mockBrowser.loading;
  const { answer, keepers, kept } = mockBrowser;
  return {
    endSharing() {},
    files: {
      async keep({ name }: { name: string }) {
        // The path comes from the count and not the name: the same file kept twice gets, say,
        // `kept/1` and `kept/2`.
        const path = `kept/${++mockBrowser.fileCount}`;
        kept.set(path, name);
        keepers.set(path, life);
        return { path, name, type: 'text/plain', size: 3 };
      },
      remove: (path: string) => answer(life, () => void kept.delete(path)),
      async removeLeft(findUsed: () => Promise<string[]>) {
        // Files of pages that live on are left alone, even if nothing refers to them yet.
        const left = [...kept.keys()].filter((path) => keepers.get(path)!.isOver);
        const used = left.length ? await findUsed() : [];
        // The page may have ended while it looked for the used ones, and then removes nothing.
        for (const path of left) if (!life.isOver && !used.includes(path)) kept.delete(path);
      },
      uri: (path: string) => path,
      uploadsAtOnce: 1,
      upload: (request: Upload) => mockBrowser.upload(life, request),
    },
  };
});

jest.mock('@/platform/system', () => {
  const life = mockBrowser.loading;
  const nothing = () => {};
  return {
    system: {
      // Looked up at the call, so `restart` may be set after the page has loaded.
      restartApp: () => life.restart?.(),
      onBackPress: nothing,
      hideSplash: nothing,
      lockToPortrait: nothing,
    },
  };
});
jest.mock('@/platform/mediaCache', () => ({ mediaCache: { clear: async () => {} } }));
jest.mock('@/lib/alert', () => ({
  showErrorAlert() {},
  showConfirmationAlert() {},
  askFirst: async () => true,
}));
jest.mock('@/lib/log', () => ({
  ...jest.requireActual('@/lib/log'),
  // Only the first line is kept, so the same error with different stacks counts once.
  logError: (error: unknown) => void mockBrowser.errors.add(String(error).split('\n')[0]!),
}));

export type PageLife = Life & { restart?: () => void };

/** The app's modules, as one page has them. */
export function loadPage<App>(life: PageLife, load: () => App): App {
  let app!: App;
  // Must be set before `load`, which runs the factories. `load` has to require what it needs at
  // once, as the isolation ends with it.
  mockBrowser.loading = life;
  jest.isolateModules(() => void (app = load()));
  return app;
}

/** The page ends without a word, and what it held is free for the others. */
export function endLife(life: Life) {
  life.isOver = true;
  for (const queue of mockBrowser.locks.values()) {
    const first = queue[0];
    // Changed in place, because the waiting `lock` calls hold this very array. A page may be in it
    // more than once, and all its entries go.
    queue.splice(0, Infinity, ...queue.filter((each) => each.life !== life));
    // Starts only a new first one: from A, B, A the end of A leaves B, which starts. If B ends
    // instead, A still holds the lock and must not start twice.
    if (queue[0] && queue[0] !== first) setImmediate(queue[0].start);
  }
}

/** All that is stored in the databases, a text for each row. */
export async function readRows(): Promise<{ place: string; row: string }[]> {
  const found = [];
  for (const [name, { connection }] of mockFiles) {
    const { run } = await connection;
    for (const { name: table } of await run(`select name from sqlite_master where type = 'table'`))
      for (const row of await run(`select * from "${table}"`))
        found.push({ place: `${name} ${table}`, row: JSON.stringify(row) });
  }
  return found;
}

/** Nobody may have a database open. */
export async function emptyFiles() {
  // Rows go but tables and connections stay, so the next run opens the same files. Forgetting the
  // pages ends their notices.
  for (const { connection, pages } of mockFiles.values()) {
    const { run, batch } = await connection;
    const tables = await run(`select name from sqlite_master where type = 'table'`);
    await batch(tables.map(({ name }) => [`delete from "${name}"`, [[]]]));
    pages.clear();
  }
}

export function emptyBrowser() {
  const { errors, followers, kept, locks, notes, secrets } = mockBrowser;
  // Emptied and not replaced, as the mocks of loaded pages hold these same collections. `upload`
  // stays as it was last set.
  for (const each of [errors, kept, locks, notes, secrets]) each.clear();
  followers.length = 0;
  mockBrowser.fullFor = 0;
  mockBrowser.wasFull = false;
}
