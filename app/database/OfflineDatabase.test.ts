/*
 * Runs the offline database against database files, mostly by writing through one page and reading
 * through another. A page here is a database object with its own records in memory, so a page
 * opened afterwards shows what the file holds, while the writing page shows what it remembers;
 * many tests demand that both agree. News travels between pages in the background, which is why
 * tests that depend on it wait for a condition instead of reading at once. The later groups cover
 * writes that fail, are given up, touch one record repeatedly or come too late.
 */
import { Q } from '@nozbe/watermelondb';

import { Cancelled } from '@/lib/cancelled';
import { createSearch } from '@/lib/searchText';
import { sqliteDriver } from '@/platform/sqlite/driver';

import { holdsText } from './holdsText';
import { OfflineDatabase } from './OfflineDatabase';
import { Overtaken } from './overtaken';
import { MessageRecord, SubscriptionRecord, ThreadMessageRecord, UploadRecord } from './records';
import { appMigrations } from './schema/appMigrations';
import { appSchema } from './schema/appSchema';
import { SqliteAdapter } from './SqliteAdapter';
import { watchQuery } from './watchQuery';
import { assignFields, findRecord, prepareCreate, saveBatch } from './writing';

/** What a page of the app has: several of them may use one file. */
function openPage(dbName: string) {
  // Built directly and not with `getDatabase`, which hands out the same object for a file until it
  // has ended. Two pages on one file need two sets of records in memory.
  const database = new OfflineDatabase({
    adapter: new SqliteAdapter({ dbName, schema: appSchema, migrations: appMigrations }),
    modelClasses: [SubscriptionRecord, MessageRecord, ThreadMessageRecord, UploadRecord],
  });
  const rooms = database.get('subscriptions');
  const messages = database.get('messages');
  // This prepares a creation even where the id is stored already. For a record in memory,
  // `asChanges` turns that into a change which leaves alone the columns that the new one has as
  // null.
  const storeRoom = (id: string, values: object) =>
    saveBatch(database, () => [
      prepareCreate(rooms, id, (room) => assignFields(room, { rid: id, ...values })),
    ]);
  return { database, rooms, messages, storeRoom };
}

let files = 0;
/**
 * A file for each test keeps rows and open pages of one test out of the next. The counter rises
 * first, so the names start with test-1.db.
 */
const newFile = () => `test-${++files}.db`;

const rethrow = (error: Error) => {
  throw error;
};

/**
 * The minute only moves `_updatedAt`: minute 2 is 120,000 ms against 60,000 ms for minute 1, with
 * the same id and text.
 */
const lastMessage = (minute: number, msg = 'hi') => ({
  _id: 'm1',
  msg,
  _updatedAt: new Date(minute * 60_000),
});

/** Waits for what other pages are told. */
const until = async (isSo: () => unknown) => {
  // Has no time limit of its own: a condition that isn't met ends with the test runner's timeout.
  // The pause of 5 ms lets the other page's work run in between.
  while (!(await isSo())) await new Promise((resolve) => setTimeout(resolve, 5));
};

describe('records', () => {
  it('stores the fields that a server object has, and nothing else of it', async () => {
    const file = newFile();
    // `id` and `observe` are members that a record has itself. Copied blindly, the first would
    // replace the key 'r1' and the second a method of the library.
    await openPage(file).storeRoom('r1', {
      _id: 's1',
      id: 'not the id',
      observe: 'a trap',
      messages: 12,
      notifications: true,
      name: "开发'组; --",
      ts: '2024-01-02T03:04:05.678Z',
      lastOpen: null,
      open: true,
      alert: undefined,
      uids: ['u1', 'u2'],
      lastMessage: { _id: 'm1', msg: '你好 "世界"' },
    });

    // Read by a second page, so that the values have gone through the file and don't come from the
    // first page's memory.
    const room = await openPage(file).rooms.find('r1');
    expect(room).toMatchObject({
      id: 'r1',
      _id: 's1',
      name: "开发'组; --",
      ts: new Date('2024-01-02T03:04:05.678Z'),
      lastOpen: null,
      open: true,
      alert: false,
      archived: false,
      uids: ['u1', 'u2'],
      lastMessage: { _id: 'm1', msg: '你好 "世界"' },
      roles: undefined,
      teamId: '',
      topic: null,
    });
    expect(room.observe).toBeInstanceOf(Function);
  });

  it('finds rooms as typed, in any script, with no wildcard of the user', async () => {
    const { rooms, storeRoom } = openPage(newFile());
    const names = [
      ...['产品 讨论', '产品讨论', '100% sure', '1000 sure', 'O’Brien', 'Проект Альфа', 'ПРИВЕТ'],
      ...['Übersicht', 'ΟΔΟΣ', 'İstanbul', 'IŞIK', 'STRAẞE', '𠮷野家', 'Ａ１组', 'b2组'],
    ];
    // The name serves as the id too, so that the ids found below can be compared with names
    // directly.
    for (const name of names) await storeRoom(name, { name });
    const search = async (typed: string) => {
      const found = await rooms.query(holdsText(['fname', 'name'], typed), Q.sortBy('name')).fetchIds();
      // Lists in memory are searched in the same way.
      expect(names.filter(createSearch(typed)).sort()).toEqual(found.sort());
      // The sort above worked in place, so this is in the order of code units, whatever order the
      // query gave. That is what `toSorted` gives for the names as well, and why '100% sure'
      // stands before '1000 sure'.
      return found;
    };
    expect(await search('产品讨')).toEqual(['产品讨论']);
    expect(await search('品 讨')).toEqual(['产品 讨论']);
    // The percent sign doesn't narrow the search: '1000 sure' is found too, as it would be with
    // '100' alone.
    expect(await search('100%')).toEqual(['100% sure', '1000 sure']);
    expect(await search("o'b")).toEqual(['O’Brien']);
    expect(await search('проект')).toEqual(['Проект Альфа']);
    expect(await search('Привет')).toEqual(['ПРИВЕТ']);
    // Typed as U with a separate combining mark, stored as one character: both spellings have to
    // meet.
    expect(await search('ÜBERSICHT'.normalize('NFD'))).toEqual(['Übersicht']);
    expect(await search('οδος')).toEqual(['ΟΔΟΣ']);
    expect(await search('istanbul')).toEqual(['İstanbul']);
    expect(await search('ışık')).toEqual(['IŞIK']);
    expect(await search('straße')).toEqual(['STRAẞE']);
    // This character takes two UTF-16 units, which must not be torn apart or counted as two
    // letters.
    expect(await search('𠮷野')).toEqual(['𠮷野家']);
    // Full-width letters and digits equal the plain ones, here in the stored name and in the next
    // search in the typed text.
    expect(await search('a1组')).toEqual(['Ａ１组']);
    expect(await search('Ｂ２组')).toEqual(['b2组']);
    // Input of this length has to end in an empty result, not in an error of the query.
    expect(await search('İ'.repeat(100_000))).toEqual([]);
    // Signs alone leave nothing to search for, so they find the same as the empty text: the whole
    // list.
    expect(await search("'*[")).toEqual(names.toSorted());
    expect(await search(']^-')).toEqual(names.toSorted());
    expect(await search('')).toEqual(names.toSorted());
  });

  it('finds a room by what belongs to it, and the other way round', async () => {
    const { database, rooms, storeRoom } = openPage(newFile());
    await storeRoom('r1', {});
    const replies = database.get('thread_messages');
    await saveBatch(database, () => [
      prepareCreate(replies, 'm1', (reply) => {
        assignFields(reply, { rid: 'r1', tmid: 't1', msg: 'hi' });
        // The link to the room is kept apart from `rid`. The `rid` 'r1' assigned above gives way
        // to 't1' on the next line, and the reply still has to lead to room r1 and be found from
        // there.
        reply.subscription.id = 'r1';
        reply.rid = 't1';
      }),
    ]);
    const [reply] = await (await rooms.find('r1')).threadMessages.fetch();
    expect([reply!.id, reply!.rid, (await reply!.subscription.fetch()).id]).toEqual(['m1', 't1', 'r1']);
  });

  it('finds one in memory without asking the file, until the database has ended', async () => {
    const { database, storeRoom } = openPage(newFile());
    await storeRoom('r1', { name: '开发组' });
    const asked = jest.spyOn(SqliteAdapter.prototype, 'query');
    expect(await database.find('subscriptions', 'r1')).toMatchObject({ name: '开发组' });
    expect(asked).not.toHaveBeenCalled();
    // Nothing in memory has this id, so `find` falls through to the file, and a record that
    // doesn't exist is null, not an error.
    expect(await database.find('subscriptions', 'r2')).toBeNull();
    asked.mockRestore();

    database.end();
    // r1 is still in memory, but `find` skips the memory once the storage has ended. Otherwise a
    // task of a closed database could go on with old records unnoticed.
    await expect(database.find('subscriptions', 'r1')).rejects.toThrow(Cancelled);
  });
});

describe('several pages on one file', () => {
  it('shows each page what the other one stores, changes and deletes', async () => {
    const file = newFile();
    const [here, there] = [openPage(file), openPage(file)];
    await here.storeRoom('r1', { name: 'old', open: true });
    // Puts r1 into this page's memory. The same object is looked at again below, after the other
    // page has changed it.
    const room = await there.rooms.find('r1');
    let list: string[] = [];
    const stop = watchQuery(there.rooms.query(Q.where('open', true), Q.sortBy('name')), ['name'], {
      onRows: (rows) => (list = rows.map(({ name }) => name)),
      onError: rethrow,
    });
    await until(() => list.length === 1);

    await here.database.write(async () => {
      await (await here.rooms.find('r1')).update((record) => (record.name = 'new'));
    });
    await until(() => list[0] === 'new');
    // The record wasn't fetched again: `refreshTable` puts the newly read row into the object that
    // is held already.
    expect(room.name).toBe('new');

    await here.storeRoom('r2', { name: 'another', open: true });
    await until(() => list.length === 2);
    expect(list).toEqual(['another', 'new']);

    await here.database.write(async () => (await here.rooms.find('r1')).destroyPermanently());
    await until(() => list.length === 1);
    expect(await findRecord(there.rooms, 'r1')).toBeNull();
    stop();
  });

  it('writes only what a page changed itself', async () => {
    const file = newFile();
    const [here, there] = [openPage(file), openPage(file)];
    await here.storeRoom('r1', { name: 'room' });
    const rooms = await Promise.all([here.rooms.find('r1'), there.rooms.find('r1')]);
    // At the same moment: neither page knows of the other's change yet.
    await Promise.all([
      here.database.write(() => rooms[0].update((room) => (room.draftMessage = 'typed here'))),
      there.database.write(() => rooms[1].update((room) => (room.unread = 3))),
    ]);
    // If a write stored the whole row, the later one would put back the old value of the other's
    // field, and either the draft or the count would be lost.
    expect(await openPage(file).rooms.find('r1')).toMatchObject({ draftMessage: 'typed here', unread: 3 });
  });

  it('makes one record of a message that reaches both at once, and of one that a page stores twice', async () => {
    const file = newFile();
    const [here, there] = [openPage(file), openPage(file)];
    await here.storeRoom('r1', { name: 'room', draftMessage: 'typed' });
    // This page hasn't read r1, so `asChanges` finds nothing known and passes it on as a new
    // record. Only at the file does it meet the row that is there.
    await there.storeRoom('r1', { name: 'renamed' });
    // Here r1 is in memory, so the creation becomes a change. Its empty draft is null and is
    // skipped, which keeps 'typed'.
    await here.storeRoom('r1', { topic: 'new topic' });
    const stored = await openPage(file).rooms.find('r1');
    expect(stored).toMatchObject({ draftMessage: 'typed', topic: 'new topic' });
    expect(await here.rooms.query().fetch()).toHaveLength(1);
  });
});

it('goes back to what is stored when a write fails', async () => {
  const { database, rooms, storeRoom } = openPage(newFile());
  await storeRoom('r1', { name: 'stored' });
  await storeRoom('r2', { name: 'stored too' });
  const [first, second] = [await rooms.find('r1'), await rooms.find('r2')];
  // The trigger makes the file itself refuse to delete r2, so that the batch below fails after it
  // was prepared correctly.
  await database.write(() =>
    database.adapter.unsafeExecute({
      sqls: [
        [
          `create trigger refuse before delete on subscriptions when old.id = 'r2' begin select raise(abort, 'refused'); end`,
          [],
        ],
      ],
    }),
  );
  const writing = saveBatch(database, () => [
    first.prepareUpdate((room) => (room.name = 'lost')),
    second.prepareDestroyPermanently(),
  ]);
  await expect(writing).rejects.toThrow('refused');
  // Neither half may remain: r1 has to lose its new name although only the deletion of r2 was
  // refused.
  expect([first.name, second.name]).toEqual(['stored', 'stored too']);
  // They can be changed as if nothing had happened.
  await saveBatch(database, () =>
    [first, second].map((room) => room.prepareUpdate(() => (room.name = 'next'))),
  );
  expect(await rooms.query(Q.where('name', 'next')).fetchCount()).toBe(2);
});

describe('a write in which several speak of one record', () => {
  type Room = SubscriptionRecord;
  const draft = (room: Room) => void (room.draftMessage = 'new');
  const topic = (room: Room) => void (room.topic = 'told');
  const read = (room: Room | null) => room && [room.draftMessage, room.topic];

  // The expected pair is draft and topic, starting from a stored draft 'old'. With 'its end and a
  // new one' the record is made anew, so the new one's null replaces 'old' and gives [null,
  // 'told']. With 'a change and a new one' the null is skipped, the prepared 'new' stays, and the
  // result is ['new', 'told']. An end wins over changes on either side of it.
  it.each<[string, (stored: Room, create: (fill: (room: Room) => void) => Room) => Room[], unknown]>([
    ['two changes', (room) => [room.prepareUpdate(draft), room.prepareUpdate(topic)], ['new', 'told']],
    ['a change and its end', (room) => [room.prepareUpdate(topic), room.prepareDestroyPermanently()], null],
    ['its end and a change', (room) => [room.prepareDestroyPermanently(), room.prepareUpdate(topic)], null],
    ['its end, twice', (room) => [room.prepareDestroyPermanently(), room.prepareDestroyPermanently()], null],
    [
      'its end and a new one',
      (room, create) => [room.prepareDestroyPermanently(), create(topic)],
      [null, 'told'],
    ],
    ['a change and a new one', (room, create) => [room.prepareUpdate(draft), create(topic)], ['new', 'told']],
  ])('%s', async (_, prepare, expected) => {
    const file = newFile();
    const { database, rooms, storeRoom } = openPage(file);
    await storeRoom('r1', { draftMessage: 'old' });
    await storeRoom('r2', {});
    const [room, other] = [await rooms.find('r1'), await rooms.find('r2')];
    // The change of r2 goes along in the same batch, to show that merging or dropping entries for
    // r1 doesn't cost other records their write.
    await saveBatch(database, () => [
      ...prepare(room, (fill) => prepareCreate(rooms, 'r1', fill)),
      other.prepareUpdate(topic),
    ]);
    for (const page of [{ rooms }, openPage(file)]) {
      expect(read(await findRecord(page.rooms, 'r1'))).toEqual(expected);
      expect((await page.rooms.find('r2')).topic).toBe('told');
    }
  });

  it('makes one record of two new ones', async () => {
    const { database, rooms } = openPage(newFile());
    // Neither is in memory when the batch starts. `asChanges` remembers the first under its table
    // and id, and makes the second a change of it.
    await saveBatch(database, () => [prepareCreate(rooms, 'r1', draft), prepareCreate(rooms, 'r1', topic)]);
    expect((await rooms.query().fetch()).map(read)).toEqual([['new', 'told']]);
  });
});

it('keeps nothing of a write that stops while it is prepared, nor of one that comes after the record went', async () => {
  const { database, rooms, storeRoom } = openPage(newFile());
  await storeRoom('r1', { name: 'stored' });
  await storeRoom('r2', { name: 'to go' });
  const [room, gone] = [await rooms.find('r1'), await rooms.find('r2')];
  const change = (value: string) => room.prepareUpdate(() => void (room.name = value));
  // The first change succeeds and the second throws while it is being filled in, so no record is
  // handed over to be written. The name 'lost' must go all the same.
  const stopped = saveBatch(database, () => {
    change('lost');
    room.prepareUpdate(() => {
      throw new Error('odd data');
    });
    return [room];
  });
  await expect(stopped).rejects.toThrow('odd data');
  expect(room.name).toBe('stored');

  await database.write(() => gone.destroyPermanently());
  // The late change of a record that has gone is dropped without an error, and the other change in
  // the same batch is still stored.
  await saveBatch(database, () => [gone.prepareUpdate(() => void (gone.name = 'late')), change('next')]);
  expect(await rooms.query().fetch()).toMatchObject([{ id: 'r1', name: 'next' }]);
});

// The last number counts the calls a watcher gets. Equal values lead to none, as `isChange` drops
// them before the library's batch. A last message that differs only in its time counts as equal
// too. A change that is given up is told once, when the record goes back to its former row.
it.each<[string, (room: SubscriptionRecord) => void, isWritten: boolean, told: number]>([
  ['a change', (room) => void (room.name = 'new'), true, 1],
  ['a change that is given up', (room) => void (room.name = 'new'), false, 1],
  ['what is stored already', (room) => assignFields(room, { name: 'stored', uids: ['u1'] }), true, 0],
  ['the same, given up', (room) => assignFields(room, { name: 'stored', uids: ['u1'] }), false, 0],
  ['its last message, told once more', (room) => (room.lastMessage = lastMessage(2)), true, 0],
  ['another text of its last message', (room) => (room.lastMessage = lastMessage(2, 'edited')), true, 1],
  ['no last message any more', (room) => (room.lastMessage = undefined), true, 1],
])(
  'tells those who watch a record of %s as often as they see another one',
  async (_, fill, isWritten, told) => {
    const file = newFile();
    const { database, rooms, storeRoom } = openPage(file);
    await storeRoom('r1', { name: 'stored', uids: ['u1'], lastMessage: lastMessage(1) });
    const room = await rooms.find('r1');
    const onChange = jest.fn();
    room.experimentalSubscribe(onChange);
    const writing = saveBatch(database, () => {
      room.prepareUpdate(fill);
      // Thrown after the change was prepared, so the record already shows values that won't be
      // stored.
      if (!isWritten) throw new Error('odd data');
      return [room];
    });
    await writing.catch(() => {});
    expect(onChange).toHaveBeenCalledTimes(told);
    // It can be changed as if nothing had happened, and what is in memory is what is stored.
    await saveBatch(database, () => [room.prepareUpdate(() => void (room.topic = 'next'))]);
    const stored = await openPage(file).rooms.find('r1');
    // Compares raw columns, since a value that was dropped as no change must not linger in memory:
    // the newer time of the last message would show up here as a difference.
    for (const { name } of rooms.schema.columnArray) expect(stored._getRaw(name)).toEqual(room._getRaw(name));
  },
);

it('is empty after a reset, also for those who watch it and for other pages', async () => {
  const file = newFile();
  const [here, there] = [openPage(file), openPage(file)];
  await here.storeRoom('r1', { open: true });
  // Starts at -1 so that a list that hasn't reported yet can't pass for an empty one.
  const counts = [-1, -1];
  const stops = [here, there].map(({ rooms }, page) =>
    watchQuery(rooms.query(), [], { onRows: (rows) => (counts[page] = rows.length), onError: rethrow }),
  );
  await until(() => counts.every((count) => count === 1));
  await here.database.write(() => here.database.unsafeResetDatabase());
  await until(() => counts.every((count) => count === 0));
  // A record stored after the reset has to reach the same two watchers, which shows that their
  // live queries survived it.
  await here.storeRoom('r2', {});
  await until(() => counts.every((count) => count === 1));
  stops.forEach((stop) => stop());
});

it('is small again once it was emptied, and once it is opened after that was cut short', async () => {
  const file = newFile();
  const { database, storeRoom } = openPage(file);
  // Two million letters fill about 488 pages of 4096 bytes, SQLite's default size, hence the bound
  // of 400.
  await storeRoom('r1', { name: 'x'.repeat(2_000_000) });
  const connection = await sqliteDriver.open(file, () => {});
  const size = async () => Number((await connection.run('pragma page_count'))[0]!.page_count);
  expect(await size()).toBeGreaterThan(400);
  await database.write(() => database.unsafeResetDatabase());
  await until(async () => (await size()) < 200);

  await storeRoom('r2', { name: 'x'.repeat(2_000_000) });
  // Deleting rows past the adapter leaves their pages in the file as free ones. This is the state
  // in which an emptying stops when it is cut short before the file shrinks.
  await connection.run('delete from "subscriptions"');
  expect(await size()).toBeGreaterThan(400);
  // The first use by a new page has to shrink the file, and to be done with it by the time the
  // query answers: the size is checked without waiting.
  await openPage(file).rooms.query().fetch();
  expect(await size()).toBeLessThan(200);
});

it('refuses news of a room that were weighed before another page stored its own, and then knows those', async () => {
  const file = newFile();
  const [here, there] = [openPage(file), openPage(file)];
  await here.storeRoom('other', { ownChangedAt: new Date(1) });
  await here.storeRoom('r1', { ownChangedAt: new Date(1), unread: 1 });
  const [first, second] = [await here.rooms.find('r1'), await there.rooms.find('r1')];
  const tell = ({ database }: typeof here, room: SubscriptionRecord, time: number, unread: number) =>
    saveBatch(database, () => [
      room.prepareUpdate((row) => void Object.assign(row, { ownChangedAt: new Date(time), unread })),
    ]);
  // Not awaited on purpose. The other page prepares its news while it still knows time 1, but by
  // the time it writes, the file has time 3.
  const newer = tell(here, first, 3, 3);
  await expect(tell(there, second, 2, 2)).rejects.toThrow(Overtaken);
  await newer;
  // The failed batch has read the touched row again, so the page now knows 3 unread and can weigh
  // the next news, of time 4, against the right state.
  expect(second.unread).toBe(3);
  await tell(there, second, 4, 4);
  expect((await openPage(file).rooms.find('r1')).unread).toBe(4);
});

it('keeps small values of its own', async () => {
  const { localStorage } = openPage(newFile()).database;
  await localStorage.set('mark', { at: 5 });
  expect(await localStorage.get('mark')).toEqual({ at: 5 });
  await localStorage.remove('mark');
  // A removed key reads as undefined, not as null.
  expect(await localStorage.get('mark')).toBeUndefined();
});
