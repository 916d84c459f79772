/*
 * Runs the storing and removing of rooms against a real local database and reads the records back.
 * The payload builders share the ids `s1`, `r1` and `m1`, so a subscription, its room and its
 * message fit together unless a test overrides them. `save` stores a whole list and `live` stores
 * news as it happens, which decides whether a room without a subscription is kept. Some tests
 * leave a store unawaited on purpose and let a change, a removal or the loss of the context come
 * in while it is under way.
 */
import { assignFields, getDatabase, saveBatch } from '@/database';
import { databaseName } from '@/database/databaseName';
import { endTimers } from '@/lib/testTimers';
import { sqliteDriver } from '@/platform/sqlite/driver';
import { store } from '@/store';
import { APP_STATE } from '@/store/actionTypes';

import { type ServerContext, setContext } from '../context';
import { storeMessages } from '../messages/storeMessages';
import { getHeardRooms } from './heardRooms';
import { removeRoom, type RoomChanges, storeRooms } from './storeRooms';

const NOW = '2021-03-04T05:06:07.000Z';
const LATER = '2021-03-04T06:00:00.000Z';

let servers = 0;
let context: ServerContext;

// The counter gives every test another server name and with it a database of its own, so no
// records are carried over. The client knows nothing but `serverTime`: a test that made the code
// ask the server would fail. The context must also be the current one, since `storeRooms` hands an
// empty batch to the database otherwise.
beforeEach(() => {
  const server = `http://store-${servers++}`;
  const client = { serverTime: Date.now } as ServerContext['client'];
  context = { server, database: getDatabase(server), client } as Partial<ServerContext> as ServerContext;
  setContext(context);
});

/**
 * It has no `_updatedAt`, unlike `room()`. Tests add one where the time of the news matters, or
 * where the record has to count as a whole one.
 */
const subscription = (fields: object = {}) => ({
  _id: 's1',
  rid: 'r1',
  t: 'c',
  ts: NOW,
  unread: 0,
  ...fields,
});
const room = (fields: object = {}) => ({ _id: 'r1', _updatedAt: NOW, lm: NOW, ...fields });
const message = (fields: object = {}) => ({ _id: 'm1', rid: 'r1', msg: '你好', ts: NOW, ...fields });

afterAll(endTimers);

/**
 * `storeRooms` maps over both lists, so the half that a test leaves out has to be an empty list
 * and not undefined.
 */
const save = (changes: Partial<RoomChanges>, options: object = {}) =>
  storeRooms(context, { subscriptions: [], rooms: [], ...changes }, { openRooms: [], ...options });
const live = (changes: Partial<RoomChanges>) => save(changes, { isLive: true });

/**
 * A record's id is the id of the room, not the `_id` of the subscription. A missing room gives
 * undefined, which the tests of removal rely on.
 */
async function read(rid = 'r1') {
  const records = await context.database.get('subscriptions').query().fetch();
  return records.find(({ id }) => id === rid);
}
/**
 * This writes without waiting for a turn as `storeRooms` does, so it can land between the reading
 * and the writing of a store that is under way.
 */
const change = async (fields: object) => {
  const record = (await read())!;
  await saveBatch(context.database, () => [record.prepareUpdate((row) => assignFields(row, fields))]);
};
const messageIds = () => context.database.get('messages').query().fetchIds();

test('a subscription and its room become one record, and the last message is stored', async () => {
  // A function, so that the second save gets new objects and nothing that the first one did to its
  // payloads can reach it.
  const changes = () => ({
    subscriptions: [
      subscription({ name: '', fname: '设计组' }),
      subscription({ _id: 's2', rid: 'r2' }),
      subscription({ _id: 's4', rid: 'r4' }),
    ],
    rooms: [
      room({
        lastMessage: message({ reactions: { ':clap:': { usernames: ['demo'] } } }),
        muted: ['li', null, ''],
        teamId: 'team',
        lm: LATER,
      }),
      room({ _id: 'r2', lastMessage: message({ _id: 'm2', rid: 'r2' }) }),
      room({ _id: 'r3' }),
      // By mistake the server names the same one twice.
      room({ _id: 'r4', lastMessage: message({ _id: 'm2', rid: 'r2' }) }),
    ],
  });
  await save(changes());
  // The second time the records exist, so this goes through updating where the first went through
  // creating. Neither rooms nor messages may double.
  await save(changes());
  expect(await read()).toMatchObject({
    name: '设计组',
    teamId: 'team',
    muted: ['li'],
    roles: [],
    ignored: [],
    blocked: false,
    archived: false,
    roomUpdatedAt: new Date(LATER),
    lastMessage: { msg: '你好', reactions: [{ emoji: ':clap:' }] },
  });
  // `r2` and `r4` both name `m2`. It is written once, because the messages are gathered by id
  // before the write.
  expect(await messageIds()).toEqual(['m1', 'm2']);
  // `r3` has no subscription. Only live news of such a room is put aside in `rooms`, and this save
  // is not live.
  expect(await context.database.get('rooms').query().fetchCount()).toBe(0);
});

test('what the server tells once more is neither written nor drawn', async () => {
  const changes = (topic: string) => ({
    subscriptions: [subscription(), subscription({ _id: 's2', rid: 'r2' })],
    rooms: [
      room({ lastMessage: message({ _updatedAt: NOW }), topic }),
      room({ _id: 'r2', lastMessage: message({ _id: 'm2', rid: 'r2' }), muted: ['li'] }),
    ],
  });
  await save(changes('周会'));
  const drawings = jest.fn();
  for (const table of ['subscriptions', 'messages'] as const)
    for (const row of await context.database.get(table).query().fetch()) row.experimentalSubscribe(drawings);
  // The spy sits below the database, where each operation is a list that begins with its type. It
  // sees what really goes to the file.
  const write = jest.spyOn(context.database.adapter.underlyingAdapter, 'batch');
  const written = () => write.mock.calls.flatMap(([operations]) => operations.map(([type]) => type));

  await save(changes('周会'));
  expect([written(), drawings.mock.calls]).toEqual([[], []]);
  await save(changes('改到周五'));
  // The counts run on from the check before, which found them empty. So the one update and the one
  // drawing belong to `r1` with its new topic; `r2` and both messages are left alone.
  expect([written(), drawings.mock.calls.length]).toEqual([['update'], 1]);
});

test('a change of the room alone leaves to the user what is the user’s', async () => {
  const first = {
    subscriptions: [subscription({ E2EKey: 'key', unread: 3 })],
    rooms: [room({ teamId: 't' })],
  };
  await save(first);
  const own = {
    draftMessage: '还没写完',
    unread: 1,
    lastOpen: new Date(NOW),
    roles: ['owner'],
    E2EKey: 'new',
  };
  // The draft changes while the room's news are on their way to the database.
  const storing = live({ rooms: [room({ topic: '周会', encrypted: true, teamId: 't' })] });
  // The store under way has only the room's half, so it must write no field of the user's half,
  // not even with the value that it read before this change.
  await change(own);
  await storing;
  expect(await read()).toMatchObject({ ...own, topic: '周会', encrypted: true, teamId: 't' });
});

test('what the server leaves out of a whole record is empty, what a part lacks stays', async () => {
  const threads = { tunread: ['m1'], desktopNotifications: 'all', roles: ['owner'] };
  const desk = { servedBy: { _id: 'li', username: 'li' }, tags: ['退款'] };
  await save({
    subscriptions: [subscription({ _updatedAt: NOW, ...threads })],
    rooms: [room(desk)],
  });
  const own = { draftMessage: '还没写完', lastOpen: new Date(NOW), formerE2EKey: 'key' };
  await change(own);
  // Neither half carries an `_updatedAt` here, so both count as parts, and a field that they lack
  // says nothing about its value.
  await save({ subscriptions: [subscription()], rooms: [{ _id: 'r1' }] });
  expect(await read()).toMatchObject({ ...desk, ...own, tunread: ['m1'], desktopNotifications: 'all' });
  // With a time they are whole records, so what they lack has been emptied on the server. The
  // draft, `lastOpen` and the former key are kept here and outlast that too.
  await save({
    subscriptions: [subscription({ _updatedAt: LATER })],
    rooms: [room({ _updatedAt: LATER })],
  });
  const row = (await read())!;
  expect(row).toMatchObject({ ...own, roles: [] });
  const { tunread, desktopNotifications, servedBy, tags } = row;
  // An empty list is truthy and would stay in the result, so `tunread` and `tags` must end up as
  // null or the like, while `roles` becomes an empty list.
  expect([tunread, desktopNotifications, servedBy, tags].filter(Boolean)).toEqual([]);
});

test('a room’s copy of its last message takes from it only what came with another text', async () => {
  const later = { translations: { en: 'Hello' }, tlm: NOW, tcount: 1 };
  const urls = [{ url: 'https://example.com', meta: { title: '例子' } }];
  await storeMessages(context, 'r1', { update: [message({ ...later, urls })] });
  const tell = (msg: string, _updatedAt: string) =>
    save({ subscriptions: [subscription()], rooms: [room({ _updatedAt, lastMessage: message({ msg }) })] });
  // WatermelonDB keeps one object for a record and updates it in place, so this row shows the
  // outcome of both calls of `tell`.
  const [row] = await context.database.get('messages').query().fetch();
  await tell('你好', NOW);
  expect(row).toMatchObject({ tcount: 1, translations: [{ value: 'Hello' }], urls: [{ title: '例子' }] });
  await tell('改过', LATER);
  // Translations and link previews belonged to the old text and go with it. The count of replies
  // does not depend on the text and stays 1.
  expect(row).toMatchObject({ msg: '改过', tcount: 1, urls: [] });
  expect(row!.translations ?? null).toBeNull();
});

test('while the user’s keys are not at hand, the first copy of a room’s key outlasts those that follow', async () => {
  // Three stores one after the other: the last key ends up in `E2EKey`, the first in
  // `formerE2EKey`, and the one between them in neither.
  for (const E2EKey of ['key', '', 'nonsense']) await live({ subscriptions: [subscription({ E2EKey })] });
  expect(await read()).toMatchObject({ E2EKey: 'nonsense', formerE2EKey: 'key' });
});

test('a new announcement opens its banner again, the same one does not', async () => {
  await save({ subscriptions: [subscription()], rooms: [room({ announcement: '周五团建' })] });
  await change({ bannerClosed: true });
  // The new topic makes sure that the record is written. Otherwise the banner could stay closed
  // just because nothing happened.
  await live({ rooms: [room({ announcement: '周五团建', topic: '新' })] });
  expect((await read())!.bannerClosed).toBe(true);
  await live({ rooms: [room({ announcement: '改到周六' })] });
  expect((await read())!.bannerClosed).toBe(false);
});

test('what is known of a room before the user belongs to it is used once', async () => {
  await live({ rooms: [room({ encrypted: true, ro: true })] });
  expect(await read()).toBeUndefined();
  // The subscription comes alone, so `encrypted` and `ro` can only come from what was put aside in
  // `rooms`.
  await live({ subscriptions: [subscription({ teamId: 't' })] });
  expect(await read()).toMatchObject({ encrypted: true, ro: true, teamId: 't' });
  // A live subscription without its room has no time for its place in the list and takes the
  // present one. `r2` below comes with its room and takes the time from there.
  expect((await read())!.roomUpdatedAt.getTime()).toBeGreaterThan(Date.now() - 5000);
  await live({ subscriptions: [subscription({ _id: 's2', rid: 'r2' })], rooms: [room({ _id: 'r2' })] });
  expect((await read('r2'))!.roomUpdatedAt).toEqual(new Date(NOW));

  // The room has a record by now, so this changes it directly. The subscription that follows must
  // not bring back the `true` values that were put aside earlier.
  await live({ rooms: [room({ encrypted: false, ro: false })] });
  await live({ subscriptions: [subscription({ unread: 1 })] });
  expect(await read()).toMatchObject({ encrypted: false, ro: false, unread: 1 });
  expect(await context.database.get('rooms').query().fetchCount()).toBe(0);
});

test('a room that the user left and entered again keeps its record', async () => {
  await save({ subscriptions: [subscription()], rooms: [room()] });
  await change({ draftMessage: '还没写完' });
  // The old subscription is reported as removed together with the new one for the same room. A
  // room whose id is among the new subscriptions is taken off the list of removals, so its record
  // and draft survive.
  await save({
    subscriptions: [subscription({ _id: 'again' })],
    removedRooms: ['r1'],
    removedSubscriptions: ['s1'],
  });
  expect(await read()).toMatchObject({ _id: 'again', draftMessage: '还没写完' });
  // This time no subscription comes along, so the room goes, and the news of it in the same save
  // is dropped.
  await save({ rooms: [room()], removedSubscriptions: ['again'] });
  expect(await read()).toBeUndefined();
});

test('what was being written in a room is there again for whoever was removed and let in later', async () => {
  await save({ subscriptions: [subscription()], rooms: [room()] });
  await change({ draftMessage: '还没写完' });
  // Nobody has said yet that it isn't encrypted.
  await save({ removedSubscriptions: ['s1'] });
  await live({ subscriptions: [subscription()] });
  expect(await read()).toMatchObject({ draftMessage: '还没写完', encrypted: null });

  await removeRoom(context, 'r1');
  // That record already holds the draft, so this must update it. Creating it anew would fail or
  // lose the text.
  await live({ rooms: [room({ encrypted: true })] });
  await live({ subscriptions: [subscription()] });
  expect(await read()).toMatchObject({ draftMessage: '还没写完', encrypted: true });
  expect(await context.database.get('rooms').query().fetchCount()).toBe(0);
});

test('a removed room takes its messages along, also those that are just being stored', async () => {
  await save({ subscriptions: [subscription()], rooms: [room()] });
  // Not awaited, so the removal is asked for while this is under way. It waits for its turn and
  // therefore finds the message; if it looked at once, `m1` could be written after it and stay
  // behind without a room.
  const storing = live({ rooms: [room({ lastMessage: message() })] });
  await removeRoom(context, 'r1');
  await storing;
  expect(await read()).toBeUndefined();
  expect(await messageIds()).toEqual([]);
});

test('rooms on screen get their messages another way, and a broken room keeps no other out', async () => {
  // `muted: 5` can't be read as a list, so merging `r2` throws. The error is logged, and neither
  // that room nor its message `m2` is stored, while `r1` goes on.
  const rooms = [
    room({ _id: 'r2', muted: 5, lastMessage: message({ _id: 'm2', rid: 'r2' }) }),
    room({ lastMessage: message() }),
  ];
  await save(
    { subscriptions: [subscription({ _id: 's2', rid: 'r2' }), subscription()], rooms },
    { openRooms: ['r1'] },
  );
  expect(await read('r2')).toBeUndefined();
  expect((await read())!.lastMessage!.msg).toBe('你好');
  // `r1` is open, so its last message is only copied into the room's record and not stored as a
  // message of its own.
  expect(await messageIds()).toEqual([]);
});

// The first and third rows differ only in the version: before 3.7.0 the later `_updatedAt` wins,
// from then on `lm` does. In the fourth there is no `lm`, and the subscription's `lr` decides.
test.each([
  ['3.6.0', { _updatedAt: LATER, lm: NOW }, {}, LATER],
  ['3.6.0', { lastMessage: message({ ts: LATER }) }, {}, LATER],
  ['3.7.0', { _updatedAt: LATER, lm: NOW }, {}, NOW],
  [undefined, { lm: undefined }, { lr: LATER }, LATER],
  ['3.7.0', { lm: undefined }, {}, NOW],
])('the place in the list, with server %s', async (version, roomPart, subscriptionPart, time) => {
  await save({ subscriptions: [subscription(subscriptionPart)], rooms: [room(roomPart)] }, { version });
  expect((await read())!.roomUpdatedAt).toEqual(new Date(time));
});

describe('a page that is behind another', () => {
  const at = (minute: number) => new Date(Date.parse(NOW) + minute * 60_000);
  const both = (minute: number, unread: number, topic: string) => ({
    subscriptions: [subscription({ _updatedAt: at(minute), unread })],
    rooms: [room({ _updatedAt: at(minute), topic })],
  });

  /** Its notice of that is still on its way here. */
  async function storeElsewhere(time: Date, unread: number, topic: string) {
    // A second connection writes to the same file, past the database of this page, whose records
    // go on showing the old values. The two times belong to the user's half and the room's half,
    // which are weighed separately. No condition is needed, as there is one room.
    const file = await sqliteDriver.open(databaseName(context.server));
    const fields = 'unread = ?, topic = ?, own_changed_at = ?, shared_changed_at = ?';
    await file.run(`update subscriptions set ${fields}`, [unread, topic, +time, +time]);
    // Reads the file itself, because `read` answers with what this page holds in memory.
    return async () => (await file.run('select unread, topic from subscriptions'))[0];
  }

  test('brings nothing old back, and stores what is new', async () => {
    await live(both(0, 0, 'old'));
    const readFile = await storeElsewhere(at(3), 3, 'new');
    await live({ rooms: both(2, 2, 'older').rooms });
    // The time equals the one stored elsewhere, and that is not enough: the unread count stays 3
    // and does not become 2.
    await live({ subscriptions: both(3, 2, '').subscriptions });
    expect(await read()).toMatchObject({ unread: 3, topic: 'new' });
    await storeElsewhere(at(4), 4, 'newer');
    // To this page nothing seems to have changed.
    await live(both(5, 3, 'new'));
    expect(await readFile()).toEqual({ unread: 3, topic: 'new' });
    // Told by a part of the server whose clock is behind.
    await live(both(4, 1, 'last'));
    expect(await readFile()).toEqual({ unread: 1, topic: 'last' });
  });

  // In each row the time stored elsewhere is later than that of the news, or the news has none. It
  // has to be stored all the same, as the times can't be compared here.
  test.each([
    ['from a server that names no time', at(5), { _updatedAt: undefined }],
    ['after a clock was put back', new Date(Date.now() + 3_600_000), {}],
    ['of a room that was entered anew', at(5), { _id: 's9' }],
  ])('stores what it is told %s', async (_, time, fields) => {
    await live(both(0, 0, ''));
    await storeElsewhere(time, 3, '');
    await live({ subscriptions: [subscription({ _updatedAt: at(1), unread: 1, ...fields })] });
    expect(await read()).toMatchObject({ unread: 1 });
  });
});

test('an answer to a server that was left is dropped', async () => {
  const storing = save({ subscriptions: [subscription()], rooms: [room({ lastMessage: message() })] });
  // The store has begun but not written. It asks whether its context is still current only when
  // the batch is made, and then writes nothing.
  setContext(undefined);
  await storing;
  expect(await context.database.get('messages').query().fetchCount()).toBe(0);
  expect(await read()).toBeUndefined();
});

test('a page out of sight, whose timers sleep, stores what it hears all the same', async () => {
  await save({ subscriptions: [subscription()], rooms: [room()] });
  const moveApp = (type: string) => store.dispatch({ type } as Parameters<typeof store.dispatch>[0]);
  moveApp(APP_STATE.BACKGROUND);
  // Timers stand still from here on, except `setImmediate`, which the loop below needs to let
  // other work proceed. If storing waited for a timer, the loop would run until Jest's time limit.
  jest.useFakeTimers({ doNotFake: ['setImmediate'] });
  const heard = getHeardRooms(context);
  for (const unread of [1, 2, 3]) {
    heard.note((news) => news.addSubscription(subscription({ unread })));
  }
  while ((await read())!.unread !== 3) await new Promise((resolve) => setImmediate(resolve));
  jest.useRealTimers();
  // The app's store is shared, so it is brought back to the foreground.
  moveApp(APP_STATE.FOREGROUND);
});
