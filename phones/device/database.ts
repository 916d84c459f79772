import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

import type { Foreign, Phone } from './phone';
import type { Storage } from './storage';

export type Engine = Awaited<ReturnType<typeof loadEngine>>;

const SQLITE_FULL = 13;

async function loadEngine(storage: Storage) {
  const { default: loadSqlite } = await import('@journeyapps/wa-sqlite/dist/wa-sqlite.mjs');
  const { MemoryVFS } = await import('@journeyapps/wa-sqlite/src/examples/MemoryVFS.js');
  const { Factory, SQLITE_ROW } = await import('@journeyapps/wa-sqlite');

  const file = require.resolve('@journeyapps/wa-sqlite/dist/wa-sqlite.wasm');
  const sqlite = await loadSqlite({ wasmBinary: readFileSync(file) });
  const files = new MemoryVFS('memory', sqlite);
  await files.isReady();
  files.mxPathname = 255;
  // Its types have the names of an earlier release.
  const memory: Foreign = files;
  const write = memory.jWrite.bind(files);
  memory.jWrite = (...args: unknown[]) => (storage.isFull ? SQLITE_FULL : write(...args));
  const api = Factory(sqlite);
  api.vfs_register(files, true);
  return { api, step: async (statement: number) => (await api.step(statement)) === SQLITE_ROW };
}

/** A phone's own way to a file, which others may have open too. Whoever opens it again shares it, and has to close it too. */
export type Connection = { phone: Phone; name: string; handle: number; users: number };

type Native<T> = { native: T };
type Database = Native<{ name: string; connection?: Connection }>;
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
          storage.engine ??= loadEngine(storage);
          const engine = await storage.engine;
          if (phone.isClosed) return false;
          return !(await isLocked(engine)) && { answer: await job(engine, ...args) };
        });
        if (done) return done.answer;
        await wait(1);
      }
    };

  const { connections } = storage;
  const findConnection = (name: string) =>
    connections.find((each) => each.phone === phone && each.name === name);
  const handleOf = ({ native: { connection } }: Database) => {
    if (!connection?.users) throw new Error('Access to closed resource');
    return connection.handle;
  };

  return {
    NativeDatabase: {
      create: (object: Database, name: string) => {
        object.native.name = name;
      },
      initAsync: withEngine(async ({ api }, { native }: Database) => {
        const { name } = native;
        let connection = findConnection(name);
        if (!connection) {
          connection = { phone, name, handle: await api.open_v2(path.basename(name)), users: 0 };
          connections.push(connection);
          // The engine keeps it in memory, and the app looks for it in its folder.
          mkdirSync(path.dirname(name), { recursive: true });
          writeFileSync(name, '');
        }
        connection.users++;
        native.connection = connection;
      }),
      execAsync: withEngine(async ({ api, step }, database: Database, source: string) => {
        // The engine has no journal to bring into the file here.
        if (storage.isFull && source.includes('wal_checkpoint')) throw new Error('database or disk is full');
        for await (const statement of api.statements(handleOf(database), source))
          while (await step(statement));
      }),
      prepareAsync: withEngine(async ({ api }, database: Database, statement: Statement, source: string) => {
        const statements = api.statements(handleOf(database), source, { unscoped: true });
        statement.native = (await statements[Symbol.asyncIterator]().next()).value;
      }),
      closeAsync: withEngine(async ({ api }, database: Database) => {
        const handle = handleOf(database);
        const connection = database.native.connection!;
        if (--connection.users) return;
        connections.splice(connections.indexOf(connection), 1);
        await api.close(handle);
      }),
    },
    NativeStatement: {
      runAsync: withEngine(
        async ({ api, step }, { native }: Statement, database: Database, params: Record<string, Foreign>) => {
          const handle = handleOf(database);
          await api.reset(native);
          api.clear_bindings(native);
          for (const [index, value] of Object.entries(params)) api.bind(native, Number(index) + 1, value);
          const firstRowValues = (await step(native)) ? api.row(native) : [];
          return { lastInsertRowId: 0, changes: api.changes(handle), firstRowValues };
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
