import type { Database } from '@nozbe/watermelondb';
import { encodeSchema } from '@nozbe/watermelondb/adapters/sqlite/encodeSchema';

import { getDatabase } from '@/database';
import { appSchema } from '@/database/schema/appSchema';
import { sqliteDriver } from '@/platform/sqlite/driver';
import type { SqliteStatement, SqliteValue } from '@/platform/sqlite/driver.types';
import { type ServerContext, setContext } from '@/sync/context';
import { storeRooms } from '@/sync/rooms/storeRooms';
import type { RoomPayload, SubscriptionPayload } from '@/sync/rooms/types';

import { amount, median, type Measurement } from './measurement';

const ROOMS = amount(2000, 20);
const RUNS = amount(9, 1);
const OPTIONS = { version: '3.18.2', openRooms: [] };
const TABLES = ['subscriptions', 'messages'];

type Replies = { subscriptions: SubscriptionPayload[]; rooms: RoomPayload[] };

/** As the server answers a first load. */
function makeReplies(count: number): Replies {
  const now = new Date().toISOString();
  const replies: Replies = { subscriptions: [], rooms: [] };
  for (let index = 0; index < count; index++) {
    const rid = `room-${index}`;
    const u = { _id: `user-${index % 50}`, username: `staff${index % 50}`, name: '王小伟' };
    const shared = { t: 'c', name: `group-${index}`, fname: `杭州客服${index}组` };
    replies.subscriptions.push({
      ...shared,
      _id: `subscription-${index}`,
      rid,
      u,
      ts: now,
      ls: now,
      _updatedAt: now,
      open: true,
      f: index % 20 === 0,
      alert: index % 5 === 0,
      unread: index % 5,
      userMentions: 0,
      groupMentions: 0,
      tunread: [],
      tunreadUser: [],
      roles: [],
    });
    replies.rooms.push({
      ...shared,
      _id: rid,
      u,
      ts: now,
      lm: now,
      _updatedAt: now,
      msgs: 6,
      usersCount: 8,
      ro: false,
      topic: '本周排班与交接',
      lastMessage: {
        _id: `message-${index}`,
        rid,
        msg: '交接表更新了，有空看一下',
        ts: now,
        _updatedAt: now,
        u,
        mentions: [],
        channels: [],
        reactions: { ':thumbsup:': { usernames: ['demo'] } },
      },
    });
  }
  return replies;
}

/** The rows as they stand in a database, ready to be put into an empty one. */
async function copyRows(database: Database): Promise<SqliteStatement[]> {
  return Promise.all(
    TABLES.map(async (table): Promise<SqliteStatement> => {
      const columns = ['id', '_status', '_changed', ...Object.keys(appSchema.tables[table]!.columns)];
      const records = await database.get(table).query().fetch();
      const names = columns.map((name) => `"${name}"`).join(', ');
      const sql = `insert into "${table}" (${names}) values (${columns.map(() => '?').join(', ')})`;
      return [sql, records.map((record) => columns.map((name) => record._getRaw(name) as SqliteValue))];
    }),
  );
}

async function time(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

async function measureOnce(run: number, count: number) {
  const server = `http://bench-${run}`;
  const database = getDatabase(server);
  await database.get('subscriptions').query().fetchCount();
  const context = { server, database } as Partial<ServerContext> as ServerContext;
  setContext(context);
  const replies = makeReplies(count);
  const synced = await time(() => storeRooms(context, replies, OPTIONS));

  const rows = await copyRows(database);
  const stored = rows.reduce((sum, [, argumentSets]) => sum + argumentSets.length, 0);
  if (stored !== TABLES.length * count) throw new Error(`${stored} rows were stored`);
  const connection = await sqliteDriver.open(`plain-${run}`, () => {});
  const tables = encodeSchema(appSchema).split(';').filter(Boolean);
  await connection.batch(tables.map((sql) => [sql, [[]]]));
  return { synced, plain: await time(() => connection.batch(rows)) };
}

/** How long a first load of rooms takes to be merged and stored, measured by how long the engine takes for its rows. */
export async function measureStoring(): Promise<Measurement> {
  const ratios: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    const { synced, plain } = await measureOnce(run, ROOMS);
    ratios.push(synced / plain);
  }
  return {
    name: `storing a first load of ${ROOMS} rooms / inserting its rows`,
    ratio: median(ratios),
    limit: 3,
  };
}
