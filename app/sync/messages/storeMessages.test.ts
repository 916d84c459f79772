/*
 * Hands batches to storeMessages as a server would tell them, then reads the rows back to see
 * which state, order and markers came out. No server takes part: the context holds just an address
 * and a database. Each test opens its database under a name of its own, and a new test needs a
 * further name.
 */
import { Q } from '@nozbe/watermelondb';

import { assignFields, getDatabase, prepareCreate, saveBatch } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';
import { endTimers } from '@/lib/testTimers';

import { type ServerContext, setContext } from '../context';
import { storeMessages } from './storeMessages';

afterAll(endTimers);

const NOW = '2021-03-04T05:06:07.000Z';
const ODD_VALUES = [null, 7, true, 'odd', {}, [], [null]];
const full = {
  msg: '你好',
  t: 'e2e',
  ts: NOW,
  _updatedAt: NOW,
  editedAt: NOW,
  u: { _id: 'li', username: 'li' },
  tmid: 'head',
  tlm: NOW,
  tcount: 1,
  replies: ['li'],
  mentions: [{ _id: 'li' }],
  channels: [{ _id: 'r2', name: 'design' }],
  attachments: [{ image_url: '/a.png' }],
  urls: [{ url: 'https://example.com' }],
  reactions: { ':clap:': { usernames: ['li'] } },
  starred: [{ _id: 'li' }],
  translations: { en: 'Hello' },
  blocks: [{ type: 'section' }],
  md: [],
};

function openDatabase(name: string) {
  const server = `http://${name}`;
  const context = { server, database: getDatabase(server) } as Partial<ServerContext> as ServerContext;
  setContext(context);
  return context;
}

test('of a message that is told twice the latest state counts, in whatever order', async () => {
  const context = openDatabase('twice');
  const message = { _id: 'm', rid: 'r1', ts: NOW };
  const edited = { ...message, msg: '改过', _updatedAt: '2021-03-04T06:00:00.000Z' };
  // The newer state stands first, so letting the last one win would store 原来. storePiece keeps one
  // message per id and replaces it only when the next is news, which 05:06:07 after 06:00 is not.
  await storeMessages(context, 'r1', { update: [edited, { ...message, msg: '原来', _updatedAt: NOW }] });
  expect((await context.database.get('messages').find('m')).msg).toBe('改过');
});

test('messages of one moment stand as the server has them, whichever was known first', async () => {
  const context = openDatabase('moment');
  const make = (_id: string, msg = _id) => ({ _id, rid: 'r1', ts: NOW, msg });
  await storeMessages(context, 'r1', { update: [make('c')] });
  // c was stored alone and got no place. Now a, b and d are new, so the whole moment is numbered
  // 0, 1, 2, 3, with c included. The batch after this holds known ids alone and leaves these
  // places as they are.
  await storeMessages(context, 'r1', { update: ['a', 'b', 'c', 'd'].map((id) => make(id)) });
  await storeMessages(context, 'r1', { update: [make('d', '改过'), make('b')] });
  const rows = await context.database.get('messages').query(Q.where('rid', 'r1'), Q.sortBy('ts')).fetch();
  expect(rows.map(({ id }) => id)).toEqual(['a', 'b', 'c', 'd']);
  expect(rows.map(({ ts }) => ts.toISOString())).toEqual([NOW, NOW, NOW, NOW]);
});

test('messages of one moment that come one after the other keep their order', async () => {
  const context = openDatabase('cut-moment');
  // za takes 0 and 1, so findCut lets y go on at 2, x and b get 3 and 4, and c gets 5. The ids are
  // not alphabetical, so an order by id can't pass for the right one.
  for (const ids of ['za', 'y', 'xb', 'c'])
    await storeMessages(context, 'r1', { update: [...ids].map((_id) => ({ _id, rid: 'r1', ts: NOW })) });
  const rows = await context.database.get('messages').query(Q.sortBy('ts')).fetch();
  expect(rows.map(({ id }) => id).join('')).toBe('zayxbc');
});

test('a single message can have more to load on either side', async () => {
  const context = openDatabase('single');
  const time = Date.parse(NOW);
  await storeMessages(context, 'r1', {
    update: [{ _id: 'm', rid: 'r1', ts: NOW }],
    page: { from: time, to: time },
  });
  const rows = await context.database.get('messages').query(Q.sortBy('ts')).fetch();
  // The markers stand 1 ms before and 1 ms after m. Its id goes through generateLoadMoreId once
  // for the older and twice for the newer, as both would otherwise be made with the same id.
  expect(rows.map(({ t }) => t)).toEqual(['load_more', null, 'load_next_chunk']);
});

test('an odd field of one message keeps no other of its page out', async () => {
  const context = openDatabase('odd-messages');
  // 19 fields times 7 values make 133 messages with one field replaced in each: ts-0 has null as
  // its ts. With the sound one they stay below FIRST_PIECE, so all share one write, and an error
  // there would lose them all.
  const odd = Object.keys(full).flatMap((field) =>
    ODD_VALUES.map((value, index) => ({ ...full, _id: `${field}-${index}`, rid: 'r1', [field]: value })),
  );
  const sound = { ...full, _id: 'sound', rid: 'r1' };
  await storeMessages(context, 'r1', { update: [...odd, sound], page: { from: 0, to: Infinity } });
  const stored = await context.database.get('messages').query().fetchIds();
  expect(stored).toContain('sound');
  expect(stored.length).toBeGreaterThan(odd.length / 2);
});

test('a thread changes its name also over a reply that still waits to be sent, and makes room for others', async () => {
  const context = openDatabase('renamed');
  const { database } = context;
  const head = { _id: 'head', rid: 'r1', ts: NOW, tlm: NOW, tcount: 1, msg: '旧' };
  await storeMessages(context, 'r1', { update: [head] });
  const reply = prepareCreate(database.get('messages'), 'reply', (row) => {
    row.subscription.id = 'r1';
    assignFields(row, { ts: new Date(NOW), tmid: 'head', tmsg: '旧', status: MessageStatus.TEMP });
  });
  await saveBatch(database, () => [reply]);
  const later = { _id: 'later', rid: 'r1', ts: '2021-03-04T05:07:00.000Z' };
  // The reply changes twice within one write: nameThreads gives it the new title, and its time
  // moves from 05:06:07 to behind the later message. nameThreads batches its own change first,
  // since WatermelonDB refuses to prepare an update of a record that has one pending.
  await storeMessages(context, 'r1', { update: [{ ...head, msg: '新' }, later] });
  expect(reply.tmsg).toBe('新');
  expect(+reply.ts).toBeGreaterThan(Date.parse(later.ts));
});

describe('what the server leaves out is empty', () => {
  // Without tmid this is no reply, and its tlm makes it the head of a thread, stored in messages
  // and threads alike.
  const told = {
    ...full,
    ...{ _id: 'm', rid: 'r1', t: undefined, tmid: undefined, pinned: true, editedBy: { username: 'li' } },
  };
  const bare = { _id: 'm', rid: 'r1', ts: NOW, u: full.u, msg: '改过' };
  const read = (context: ServerContext) => context.database.get('messages').find('m');

  test('but for what this device adds, and who starred it', async () => {
    const context = openDatabase('left-out');
    await storeMessages(context, 'r1', { update: [told] });
    const row = await read(context);
    await saveBatch(context.database, () => [
      row.prepareUpdate(() => assignFields(row, { autoTranslate: false, tmsg: '标题' })),
    ]);
    await storeMessages(context, 'r1', { update: [bare] });
    expect(row).toMatchObject({ msg: '改过', starred: true, autoTranslate: false, tmsg: '标题', tcount: 0 });
    const { translations, blocks, tlm, replies, mentions, pinned, editedBy } = row;
    const left = [translations, blocks, tlm, replies, mentions, pinned, editedBy];
    expect(left.filter((value) => value !== null && value !== undefined)).toEqual([]);
    const listed = await context.database
      .get('threads')
      .query(Q.where('tcount', Q.notEq(0)))
      .fetchIds();
    expect(listed).toEqual([]);
  });

  test('and a thread with nothing but an own reply that failed is still found', async () => {
    const context = openDatabase('failed-reply');
    const { database } = context;
    await storeMessages(context, 'r1', { update: [told] });
    const ts = new Date(Date.parse(NOW) + 1000);
    const reply = prepareCreate(database.get('thread_messages'), 'reply', (row) => {
      assignFields(row, { rid: 'm', msg: '回复', ts, _updatedAt: ts, status: MessageStatus.ERROR });
    });
    await saveBatch(database, () => [reply]);
    await storeMessages(context, 'r1', { update: [bare] });
    // tcount was 1 before as well, so tlm is what tells: 05:06:08 can only come from the failed
    // reply, as told had 05:06:07.
    expect(await read(context)).toMatchObject({ tcount: 1, tlm: ts });
  });
});
