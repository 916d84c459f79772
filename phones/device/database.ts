import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

import type { Foreign, Phone } from './phone';

export type Engine = Awaited<ReturnType<typeof loadEngine>>;

async function loadEngine() {
  const { default: loadSqlite } = await import('@journeyapps/wa-sqlite/dist/wa-sqlite.mjs');
  const { MemoryVFS } = await import('@journeyapps/wa-sqlite/src/examples/MemoryVFS.js');
  const { Factory, SQLITE_ROW } = await import('@journeyapps/wa-sqlite');

  const file = require.resolve('@journeyapps/wa-sqlite/dist/wa-sqlite.wasm');
  const sqlite = await loadSqlite({ wasmBinary: readFileSync(file) });
  const files = new MemoryVFS('memory', sqlite);
  await files.isReady();
  files.mxPathname = 255;
  const api = Factory(sqlite);
  api.vfs_register(files, true);
  return { api, step: async (statement: number) => (await api.step(statement)) === SQLITE_ROW };
}

/** A phone's own way to a file, which others may have open too. */
export type Connection = { phone: Phone; name: string; handle: number };

type Native<T> = { native: T };
type Database = Native<{ name: string; handle: number }>;
type Statement = Native<number>;

/** The calls of expo-sqlite, answered by the engine that the app uses in a browser. */
export function createDatabaseClasses(phone: Phone) {
  const { storage } = phone;

  /** Whether the app or its share window is amid a transaction, which the other one waits for. What has ended leaves none. */
  async function isLocked({ api }: Engine): Promise<boolean> {
    for (const { phone: owner, handle } of storage.connections) {
      if (owner === phone || api.get_autocommit(handle)) continue;
      if (!owner.isClosed) return true;
      await api.exec(handle, 'rollback');
    }
    return false;
  }

  /** The engine does one thing at a time. */
  const withEngine =
    <Args extends unknown[], T>(job: (engine: Engine, ...args: Args) => Promise<T>) =>
    async (...args: Args): Promise<T> => {
      for (;;) {
        // What has ended gets no answer any more.
        if (phone.isClosed) return new Promise(() => {});
        const done = await storage.runInOrder(async () => {
          storage.engine ??= loadEngine();
          const engine = await storage.engine;
          if (phone.isClosed) return false;
          return !(await isLocked(engine)) && { answer: await job(engine, ...args) };
        });
        if (done) return done.answer;
        await wait(1);
      }
    };

  return {
    NativeDatabase: {
      create: (object: Database, name: string) => {
        object.native.name = name;
      },
      initAsync: withEngine(async ({ api }, { native }: Database) => {
        const { connections } = storage;
        const { name } = native;
        let connection = connections.find((each) => each.phone === phone && each.name === name);
        if (!connection) {
          connection = { phone, name, handle: await api.open_v2(path.basename(name)) };
          connections.push(connection);
          // The engine keeps it in memory, and the app looks for it in its folder.
          mkdirSync(path.dirname(name), { recursive: true });
          writeFileSync(name, '');
        }
        native.handle = connection.handle;
      }),
      execAsync: withEngine(async ({ api, step }, { native }: Database, source: string) => {
        for await (const statement of api.statements(native.handle, source)) while (await step(statement));
      }),
      prepareAsync: withEngine(
        async ({ api }, { native }: Database, statement: Statement, source: string) => {
          const statements = api.statements(native.handle, source, { unscoped: true });
          statement.native = (await statements[Symbol.asyncIterator]().next()).value;
        },
      ),
      closeAsync: async () => {},
    },
    NativeStatement: {
      runAsync: withEngine(
        async ({ api, step }, { native }: Statement, database: Database, params: Record<string, Foreign>) => {
          await api.reset(native);
          api.clear_bindings(native);
          for (const [index, value] of Object.entries(params)) api.bind(native, Number(index) + 1, value);
          const firstRowValues = (await step(native)) ? api.row(native) : [];
          return { lastInsertRowId: 0, changes: api.changes(database.native.handle), firstRowValues };
        },
      ),
      stepAsync: withEngine(async ({ api, step }, { native }: Statement) =>
        (await step(native)) ? api.row(native) : null,
      ),
      getAllAsync: withEngine(async ({ api, step }, { native }: Statement) => {
        const rows = [];
        while (await step(native)) rows.push(api.row(native));
        return rows;
      }),
      resetAsync: withEngine(({ api }, { native }: Statement) => api.reset(native)),
      getColumnNamesAsync: withEngine(async ({ api }, { native }: Statement) => api.column_names(native)),
      finalizeAsync: withEngine(({ api }, { native }: Statement) => api.finalize(native)),
    },
  };
}
