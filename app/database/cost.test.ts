/*
 * Measures what the database layer costs, in values read from SQLite and in records kept in
 * memory. The driver's `open` is wrapped before either test asks for a database, so reads through
 * its connections add to one shared counter. The first test sets that back once its list is shown,
 * then renames a room; the second stores messages in lots and forces garbage collection between
 * them.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

import { Q } from '@nozbe/watermelondb';

import { sqliteDriver } from '@/platform/sqlite/driver';

import { getDatabase } from './DatabaseManager';
import { watchQuery } from './watchQuery';
import { assignFields, prepareCreate, saveBatch } from './writing';

const ROOMS = 300;

const cost = { values: 0 };
/**
 * Taken before the spy is set, or the replacement would call itself.
 */
const { open } = sqliteDriver;
jest.spyOn(sqliteDriver, 'open').mockImplementation(async (...file) => {
  const connection = await open(...file);
  return {
    ...connection,
    async run(...query) {
      const rows = await connection.run(...query);
      // Counts columns, not rows: 300 rows with only an id add 300, while whole rows would add
      // several times that.
      cost.values += rows.reduce((sum, row) => sum + Object.keys(row).length, 0);
      return rows;
    },
  };
});

// Only contexts made after the flag is set have `gc`, hence the new one below.
setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

const until = async (isSo: () => unknown) => {
  while (!isSo()) await new Promise((resolve) => setTimeout(resolve, 5));
};

test('a change of one room has a list read no more than the ids of the others', async () => {
  const database = getDatabase('http://cost');
  const rooms = database.get('subscriptions');
  // Padded so that order as text is order by number: "room 002" comes before "room 010".
  const name = (index: number) => `room ${String(index).padStart(3, '0')}`;
  await saveBatch(database, () =>
    Array.from({ length: ROOMS }, (_, index) =>
      prepareCreate(rooms, `r${index}`, (room) => assignFields(room, { name: name(index), open: true })),
    ),
  );
  let names: string[] = [];
  const stop = watchQuery(rooms.query(Q.where('open', true), Q.sortBy('name')), ['name'], {
    onRows: (rows) => (names = rows.map((room) => room.name)),
    onError: (error) => {
      throw error;
    },
  });
  await until(() => names.length === ROOMS);

  cost.values = 0;
  const last = await rooms.find(`r${ROOMS - 1}`);
  await database.write(() => last.update((room) => void (room.name = 'a new name')));
  await until(() => names[0] === 'a new name');
  expect(names).toEqual(['a new name', ...Array.from({ length: ROOMS - 1 }, (_, index) => name(index))]);
  expect(cost.values).toBe(ROOMS);
  stop();
});

test('messages leave memory once nobody holds them, and are the same as long as somebody does', async () => {
  const database = getDatabase('http://memory');
  const messages = database.get('messages');
  const store = (from: number, count: number) =>
    saveBatch(database, () =>
      Array.from({ length: count }, (_, index) =>
        prepareCreate(messages, `m${from + index}`, (row) => assignFields(row, { msg: 'hi' })),
      ),
    );
  await store(0, 2000);
  const held = await messages.find('m0');
  for (let from = 2000; from < 10_000; from += 2000) {
    await store(from, 2000);
    // What was looked at stays until the work that did so has ended.
    await new Promise((resolve) => setTimeout(resolve));
    collectGarbage();
  }
  // Five lots of 2000 make 10,000, so fewer than two lots' worth may remain.
  expect([...messages._cache.map.keys()].length).toBeLessThan(4000);

  // A second object for the same row would take the update below and leave `held` with the old
  // text.
  expect(await messages.find('m0')).toBe(held);
  await database.write(async () => (await messages.find('m0')).update((row) => void (row.msg = 'new')));
  expect(held.msg).toBe('new');
  expect(await messages.query().fetchCount()).toBe(10_000);
  // Nobody held this one. If it has left memory, the adapter must answer with the whole row, not
  // just the id.
  expect((await messages.find('m1')).msg).toBe('hi');
});
