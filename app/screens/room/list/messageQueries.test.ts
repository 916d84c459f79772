import { Q } from '@nozbe/watermelondb';

import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';

import { findNewerEdge, findOlderEdge, isShown, messagesBetween, type Shown } from './messageQueries';

const room: Shown = { rid: 'room', hiddenTypes: ['uj'], withReplies: false };
const database = getDatabase('http://history');

const store = (rows: [id: string, ts: number, fields?: object][]) =>
  saveBatch(database, () =>
    rows.map(([id, ts, fields]) =>
      prepareCreate(database.get('messages'), id, (row) => {
        row.subscription.id = 'room';
        Object.assign(row, { ts: new Date(ts) }, fields);
      }),
    ),
  );

const idsOf = async (shown: Shown, range = { from: 0 }) =>
  (await messagesBetween(database, shown, range).fetch()).map(({ id }) => id);

test('a room shows its messages in order, without hidden ones and replies kept to their thread', async () => {
  await store([
    ['later', 5],
    ['first', 1],
    ['same moment', 1],
    ['joined', 2, { t: 'uj' }],
    ['pinned', 3, { t: 'message_pinned' }],
    ['reply', 4, { tmid: 'first' }],
    ['reply for all', 4, { tmid: 'first', tshow: true }],
  ]);
  expect(await idsOf(room)).toEqual(['first', 'same moment', 'pinned', 'reply for all', 'later']);
  expect(await idsOf({ ...room, withReplies: true, hiddenTypes: [] })).toHaveLength(7);
  expect(await idsOf(room, { from: 3 })).toEqual(['pinned', 'reply for all', 'later']);

  // Hidden ones don't count for a page.
  expect(await findOlderEdge(database, room, 5, 2)).toBe(3);
  expect(await findOlderEdge(database, room, 3, 5)).toBe(0);
  expect(await findNewerEdge(database, room, 1, 2)).toBe(4);
  expect(await findNewerEdge(database, room, 4, 2)).toBeUndefined();
});

test('a reply kept to its thread stands in the room as long as it has failed, and only then', async () => {
  await store([['in thread', 6, { tmid: 'first' }]]);
  const [reply] = await database.get('messages').query(Q.where('id', 'in thread')).fetch();
  const { TEMP, ERROR, SENT } = MessageStatus;
  for (const status of [TEMP, ERROR, TEMP, SENT]) {
    await saveBatch(database, () => [reply!.prepareUpdate((row) => void (row.status = status))]);
    const hasFailed = status === ERROR;
    expect(await idsOf(room, { from: 6 })).toEqual(hasFailed ? ['in thread'] : []);
    expect(isShown(reply!, room)).toBe(hasFailed);
  }
});

test('a thread shows the replies of its own room alone, also as they are written', async () => {
  const thread: Shown = { ...room, tmid: 'head' };
  const table = database.get('thread_messages');
  await saveBatch(database, () =>
    ['room', 'elsewhere'].map((rid, index) =>
      prepareCreate(table, `reply in ${rid}`, (row) => {
        row.subscription.id = rid;
        row.rid = 'head';
        row.ts = new Date(index + 1);
      }),
    ),
  );
  expect(await idsOf(thread)).toEqual(['reply in room']);
  const rows = await table.query().fetch();
  expect(rows.filter((row) => isShown(row, thread)).map(({ id }) => id)).toEqual(['reply in room']);
});
