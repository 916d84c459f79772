/*
 * Writes database files as older, current or later releases leave them, opens them through
 * `OfflineDatabase` and checks what has become of the rows and the layout. `schemaAt` works out an
 * old schema, `makeFile` puts it with some rows into a new file past the adapter, and
 * `openServers` or `openApp` then brings that file up to date. `layout` is compared with that of a
 * file made from nothing, so a migration that disagrees with the schema shows. The later tests
 * have several pages share one file, with another release's tables in it, and empty it.
 */
import { appSchema as appSchemaOf, type AppSchema, tableSchema } from '@nozbe/watermelondb';
import { encodeSchema } from '@nozbe/watermelondb/adapters/sqlite/encodeSchema';
import { addColumns, createTable, type SchemaMigrations } from '@nozbe/watermelondb/Schema/migrations';

import { sqliteDriver } from '@/platform/sqlite/driver';
import type { SqliteRow, SqliteStatement } from '@/platform/sqlite/driver.types';

import { addIndexes } from './addIndexes';
import { OfflineDatabase } from './OfflineDatabase';
import {
  LoggedInUserRecord,
  MessageRecord,
  ServerHistoryRecord,
  ServerRecord,
  SubscriptionRecord,
} from './records';
import { appMigrations } from './schema/appMigrations';
import { appSchema } from './schema/appSchema';
import { appSchema as releasedApp } from './schema/appSchema.released';
import { serversMigrations } from './schema/serversMigrations';
import { serversSchema } from './schema/serversSchema';
import { serversSchema as releasedServers } from './schema/serversSchema.released';
import { SqliteAdapter } from './SqliteAdapter';
import { prepareCreate, saveBatch } from './writing';

/**
 * The schema as an earlier release had it: the last one's, without what its migrations had added since. Made from today's,
 * it would have each column whose migration was forgotten.
 */
function schemaAt(version: number, released: AppSchema, { sortedMigrations }: SchemaMigrations): AppSchema {
  // A copy, since the loop deletes from it and the released schema is used again by the next
  // cases.
  const tables = structuredClone(released.tables) as Record<string, { columns: Record<string, unknown> }>;
  for (const { toVersion, steps } of sortedMigrations) {
    // Undoes only what lies above the wanted version and up to the released one. For version 10, a
    // migration to 10 stays and one to 11 is taken back; one newer than the release has nothing in
    // these tables to remove.
    if (toVersion <= version || toVersion > released.version) continue;
    for (const step of steps) {
      if (step.type === 'create_table') delete tables[step.schema.name];
      if (step.type === 'add_columns') {
        for (const { name } of step.columns) delete tables[step.table]!.columns[name];
      }
    }
  }
  // Only `columns` was trimmed. A table's `columnArray` still names what was taken away, so this
  // schema suits only a reader that goes by `columns`.
  return { version, tables } as AppSchema;
}

/**
 * Counted by `makeFile` and `openBoth` together, so that no test meets a file another one has
 * filled.
 */
let files = 0;

/**
 * Writes with plain SQL, so that neither the adapter nor the records can mend the old rows on
 * their way in. The connection is handed back for looking into the file later, past what a page
 * holds in memory.
 */
async function makeFile(old: AppSchema, rows: Record<string, SqliteRow[]>) {
  const name = `old-${++files}.db`;
  const connection = await sqliteDriver.open(name, () => {});
  const inserts = Object.entries(rows).flatMap(([table, list]) =>
    list.map((row): SqliteStatement => {
      // Each row gets a statement of its own because rows of one table may name different columns:
      // `u1` has `roles`, `u2` doesn't. A row `{ id, name }` becomes `(id,name) values (?,?)` with
      // one list of two arguments.
      const columns = Object.keys(row);
      const places = columns.map(() => '?').join();
      return [`insert into ${table} (${columns.join()}) values (${places})`, [Object.values(row)]];
    }),
  );
  // SQLite gives a new file the version 0, so the old one has to be written along with the tables;
  // it is what tells the file's age.
  await connection.run(`${encodeSchema(old)} pragma user_version = ${old.version}`);
  await connection.batch(inserts);
  return { name, connection };
}

/** Tables with their columns and indexes. */
async function layout(name: string) {
  // Sorted names are compared, since a column added by a migration stands last in its table while
  // a new file has it in the schema's place. Types and the columns of an index are not looked at.
  const connection = await sqliteDriver.open(name, () => {});
  const columns = await connection.run(
    `select m.name || '.' || c.name as name from sqlite_master m, pragma_table_info(m.name) c
     where m.type = 'table' order by 1`,
  );
  const indexes = await connection.run(`select name from sqlite_master where type = 'index' order by 1`);
  const [version] = await connection.run('pragma user_version');
  return { columns, indexes, version };
}

/**
 * Neither this nor `openApp` passes `onOpened`, so the layouts compared hold no indexes from
 * `addIndexes`.
 */
const openServers = (dbName: string) =>
  new OfflineDatabase({
    adapter: new SqliteAdapter({
      dbName,
      schema: serversSchema,
      migrations: serversMigrations,
    }),
    modelClasses: [LoggedInUserRecord, ServerRecord, ServerHistoryRecord],
  });

/**
 * Each call makes an adapter and a database of its own, so two calls with one name act as two
 * pages. Only subscriptions have a record class here; other tables are read through the
 * connection.
 */
const openApp = (dbName: string) =>
  new OfflineDatabase({
    adapter: new SqliteAdapter({ dbName, schema: appSchema, migrations: appMigrations }),
    modelClasses: [SubscriptionRecord],
  });

// At the released version `schemaAt` takes nothing away, so that case covers only the steps newer
// than the release.
it.each([2, 5, releasedServers.version])(
  'brings a servers database of version %i up to date',
  async (version) => {
    const { name } = await makeFile(schemaAt(version, releasedServers, serversMigrations), {
      users: [
        { id: 'u1', token: 'old-token', username: '小明', roles: '["user"]' },
        { id: 'u2', token: null, username: 'second' },
      ],
      servers: [{ id: 'https://a.example', name: 'A', rooms_updated_at: 1700000000000 }],
    });

    const database = openServers(name);
    const users = await database.get('users').query().fetch();
    expect(users.map(({ id, username, roles }) => [id, username, roles])).toEqual([
      ['u1', '小明', ['user']],
      ['u2', 'second', undefined],
    ]);
    const [server] = await database.get('servers').query().fetch();
    expect(server).toMatchObject({ name: 'A', roomsUpdatedAt: new Date(1700000000000), E2E_Enable: null });

    // The same code makes this file from nothing. Its name is fixed, so later cases find it
    // already there, which does no harm as nothing is stored in it.
    await openServers('new-servers.db').get('users').query().fetch();
    expect(await layout(name)).toEqual(await layout('new-servers.db'));
  },
);

it.each([1, 10, releasedApp.version])(
  'brings an app database of version %i up to date with its rows',
  async (version) => {
    const { name } = await makeFile(schemaAt(version, releasedApp, appMigrations), {
      subscriptions: [{ id: 'r1', rid: 'r1', name: '开发组', open: 1 }],
    });
    // Two pages that start at once after an update: one of them finds it done.
    const [room, again] = await Promise.all(
      [openApp(name), openApp(name)].map((page) => page.get('subscriptions').find('r1')),
    );
    // The old row has no value for the last three fields. They must read the same whether a
    // migration added their column or the row merely left it out.
    expect(room).toMatchObject({ name: '开发组', open: true, teamId: '', teamMain: null, groupMentions: 0 });
    expect(again!.name).toBe('开发组');

    await openApp('new-app.db').get('subscriptions').query().fetch();
    expect(await layout(name)).toEqual(await layout('new-app.db'));
  },
);

it('removes messages whose ids are refused by now, and has a room loaded anew that may lack a place to load more', async () => {
  // Of the two ids that begin with `load-more-`, only the one whose `t` is `load_more` may stay;
  // the one of 1001 letters has to go, and other letters than Latin ones are no reason to remove
  // anything.
  const ids = ['a', '中文', 'load-more-a', 'load-more-中文', 'L'.repeat(1001)];
  const messages = ids.map((id) => ({
    id,
    rid: id === 'load-more-a' ? 'r1' : 'r2',
    t: null as string | null,
  }));
  messages[3]!.t = 'load_more';
  const rooms = ['r1', 'r2'].map((id) => ({ id, rid: id, last_open: 1700000000000 }));
  const { name, connection } = await makeFile(schemaAt(15, releasedApp, appMigrations), {
    subscriptions: rooms,
    messages,
  });
  const found = await openApp(name).get('subscriptions').query().fetch();
  // `r1` loses its `load-more-a` and with it the time it was last open. `r2` loses only the
  // overlong message and keeps its time.
  expect(found.map(({ id, lastOpen }) => [id, lastOpen?.getTime()])).toEqual([
    ['r1', undefined],
    ['r2', 1700000000000],
  ]);
  // Read past the page, which has no class for messages. SQLite sorts by bytes here, hence the
  // Chinese id last.
  const left = await connection.run('select id from messages order by id');
  expect(left).toEqual([{ id: 'a' }, { id: 'load-more-中文' }, { id: '中文' }]);
});

it('gives the buttons of apps to the replies in threads, where they were missing', async () => {
  const blocks = '[{"type":"actions"}]';
  // The file has the released schema already, so the copying must come from something newer than
  // that. It goes by id: `poll` takes its message's blocks, while `elsewhere` has no message to
  // take any from.
  const { name, connection } = await makeFile(releasedApp, {
    messages: [
      { id: 'poll', blocks },
      { id: 'text', blocks: null },
    ],
    thread_messages: [{ id: 'poll' }, { id: 'text' }, { id: 'elsewhere' }],
  });
  await openApp(name).get('subscriptions').query().fetch();
  expect(await connection.run('select id, blocks from thread_messages order by id')).toEqual([
    { id: 'elsewhere', blocks: null },
    { id: 'poll', blocks },
    { id: 'text', blocks: null },
  ]);
});

it('uses the database of a later release as it is', async () => {
  const { name, connection } = await makeFile(appSchema, { subscriptions: [{ id: 'r1', name: 'kept' }] });
  // Adds a column that this release doesn't know and a version far above its own. Both have to be
  // there after the opening: the version is neither lowered nor the file made anew.
  await connection.run('alter table subscriptions add column later; pragma user_version = 99');
  const room = await openApp(name).get('subscriptions').find('r1');
  expect(room.name).toBe('kept');
  expect((await layout(name)).version).toEqual({ user_version: 99 });
});

describe('a page of this release beside one of a later release', () => {
  const column = { name: 'due_at', type: 'number', isOptional: true } as const;
  /** Follows the messages by itself, as a search would. */
  const SEARCH = [
    `create virtual table "found" using fts5("msg", content="messages")`,
    ...[
      ['insert', `"found" (rowid, "msg") values (new.rowid, new."msg")`],
      ['delete', `"found" ("found", rowid, "msg") values ('delete', old.rowid, old."msg")`],
    ].map(
      ([event, added]) =>
        `create trigger "on_${event}" after ${event} on "messages" begin insert into ${added}; end`,
    ),
  ];
  // `maxVersion` and the last `toVersion` have to agree with the version of `laterSchema`, and the
  // steps with what that schema has beyond today's.
  const laterMigrations = {
    ...appMigrations,
    maxVersion: 99,
    sortedMigrations: [
      ...appMigrations.sortedMigrations,
      {
        toVersion: 99,
        steps: [
          createTable({ name: 'notes', columns: [{ name: 'text', type: 'string' }] }),
          addColumns({ table: 'messages', columns: [column] }),
        ],
      },
    ],
  };
  // The tables go through `tableSchema` again, so that `columns` and `columnArray` both hold the
  // added column.
  const laterSchema = appSchemaOf({
    version: 99,
    tables: [
      ...Object.values(appSchema.tables).map(({ name, columnArray }) =>
        tableSchema({ name, columns: name === 'messages' ? [...columnArray, column] : columnArray }),
      ),
      tableSchema({ name: 'notes', columns: [{ name: 'text', type: 'string' }] }),
    ],
  });

  // The order matters: this release makes the file and stores `first`, then the later one upgrades
  // it under the open page and stores `second`. Search, note and `due_at` come last, as they need
  // the later tables.
  async function openBoth() {
    const dbName = `later-${++files}.db`;
    const open = (schema: AppSchema, migrations: SchemaMigrations) => {
      const adapter = new SqliteAdapter({ dbName, schema, migrations, onOpened: addIndexes });
      return new OfflineDatabase({ adapter, modelClasses: [SubscriptionRecord, MessageRecord] });
    };
    const here = open(appSchema, appMigrations);
    const say = (page: typeof here, id: string) =>
      saveBatch(page, () => [
        prepareCreate(page.get('messages'), id, (row) => {
          row.msg = `said ${id}`;
          row.subscription.id = 'r1';
        }),
      ]);
    await say(here, 'first');
    const later = open(laterSchema, laterMigrations);
    await say(later, 'second');
    const connection = await sqliteDriver.open(dbName, () => {});
    // With `content="messages"` the search table keeps only its index, so the triggers must hand
    // it the words of each message that comes or goes. A row removed without them would still be
    // found.
    for (const sql of SEARCH) await connection.run(sql);
    // Both messages were stored before the triggers existed; this reads them into the index.
    await connection.run(`insert into "found" ("found") values ('rebuild')`);
    await connection.run(`insert into "notes" ("id", "text") values ('n1', 'a note')`);
    await connection.run(`update "messages" set "due_at" = 5`);
    const read = (table: string) => connection.run(`select * from "${table}"`);
    const find = (word: string) => connection.run(`select rowid from "found" where "found" match ?`, [word]);
    return { dbName, here, later, say, read, find, connection };
  }

  // Each case has a title, a way to empty the database from the older page, and the ids of the
  // messages that must be left.
  it.each<
    [
      string,
      (here: OfflineDatabase<typeof SubscriptionRecord | typeof MessageRecord>) => Promise<unknown>,
      string[],
    ]
  >([
    ['empties it', (here) => here.write(() => here.unsafeResetDatabase()), []],
    [
      'keeps a message',
      (here) => here.write(() => here.unsafeResetDatabase({ ids: { messages: ['second'] } })),
      ['second'],
    ],
    ['gives it to somebody else', (here) => here.nameOwner('li', { tables: ['settings'] }), []],
  ])('%s, and leaves the other its tables', async (_, empty, left) => {
    const { dbName, here, later, say, read, find, connection } = await openBoth();
    const before = await layout(dbName);
    expect(before.version).toEqual({ user_version: 99 });
    await empty(here);

    // Dropping the tables and making them from this release's schema would lose `notes`, `due_at`
    // and the search here.
    expect(await layout(dbName)).toEqual(before);
    // The rows of a table this release has no schema for must go too, even where a message is
    // kept.
    expect(await read('notes')).toEqual([]);
    // What this release doesn't know of a message stays with it.
    expect((await read('messages')).map(({ id, due_at }) => [id, due_at])).toEqual(left.map((id) => [id, 5]));
    expect(await find('first')).toEqual([]);
    expect(await find('said')).toHaveLength(left.length);
    // Both pages go on with the same file, and each must see what the other has stored.
    await say(here, 'third');
    await say(later, 'fourth');
    for (const page of [here, later])
      expect((await page.get('messages').query().fetchIds()).sort()).toEqual(
        [...left, 'third', 'fourth'].sort(),
      );
    // New messages still reach the index, so the triggers have outlived the emptying: with
    // `second` kept, three are found.
    expect(await find('said')).toHaveLength(left.length + 2);
    expect(await connection.run('pragma integrity_check')).toEqual([{ integrity_check: 'ok' }]);
  });
});

it('goes on where a page of an early release has put its own tables in the place of all', async () => {
  const { name, connection } = await makeFile(appSchema, { subscriptions: [{ id: 'r1', name: 'old' }] });
  const page = openApp(name);
  const rooms = page.get('subscriptions');
  await rooms.find('r1');
  const tables = Object.keys(appSchema.tables).map((table) => `drop table "${table}"`);
  // The statements come as one text. Splitting at each semicolon works as long as none has one
  // inside; the empty piece after the last is dropped.
  const early = encodeSchema(schemaAt(12, releasedApp, appMigrations))
    .split(';')
    .filter(Boolean);
  // `local_storage` is not among the schema's tables, yet `encodeSchema` creates it, so it has to
  // be dropped first or creating it again would fail.
  const sqls = [...tables, 'drop table "local_storage"', ...early, 'pragma user_version = 12'];
  await connection.batch(
    sqls.map((sql) => [sql, [[]]]),
    { notice: 'all' },
  );
  const store = () => saveBatch(page, () => [prepareCreate(rooms, 'r2', (room) => (room.teamMain = true))]);
  // Stored any sooner, the row could meet the tables of version 12. Should the page never restore
  // its version, the test ends by Jest's time limit.
  while ((await layout(name)).version?.user_version !== appSchema.version)
    await new Promise((resolve) => setTimeout(resolve, 5));
  await store();
  // `r1` went with the dropped tables and must not come back from the page's memory.
  expect(await rooms.query().fetchIds()).toEqual(['r2']);
});

it('finds its lists through indexes, also once it was emptied', async () => {
  const adapter = new SqliteAdapter({
    dbName: 'indexed.db',
    schema: appSchema,
    migrations: appMigrations,
    onOpened: addIndexes,
  });
  const database = new OfflineDatabase({ adapter, modelClasses: [SubscriptionRecord] });
  await database.get('subscriptions').query().fetch();
  const { indexes } = await layout('indexed.db');
  expect(indexes).toContainEqual({ name: 'messages_in_order' });

  await database.write(() => database.unsafeResetDatabase());
  // The whole list is compared, so emptying may neither lose an index nor leave an extra one.
  expect((await layout('indexed.db')).indexes).toEqual(indexes);
});
