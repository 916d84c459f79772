/** @jest-environment node */
import { disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { assignFields, prepareCreate, saveBatch } from '@/database';

import type { ServerContext } from '../context';
import { localSearch, search } from './search';

/**
 * One login serves all tests here, so rooms that a test stores are still there for those after it.
 */
let url: string;
let context: ServerContext;

beforeAll(async () => {
  url = await openTestServer();
  context = await logIn(url);
  // A count of 0 is falsy, so this waits until the first rooms are stored.
  await until(() => context.database.get('subscriptions').query().fetchCount());
});

/**
 * Takes the display name where there is one; people found on the server have only `name`.
 */
const names = (found: { name?: string; fname?: string }[]) => found.map(({ name, fname }) => fname ?? name);

test('rooms at hand come first, then people and rooms of the server', async () => {
  expect(names(await localSearch(context, { text: ' 周 ' }))).toEqual(['周可', '周可, 唐薇', '周末去爬山']);
  // Without a name of its own a group chat is called by its members.
  expect((await localSearch(context, { text: '唐薇' }))[0]?.usernames).toHaveLength(3);
  const people = await search(context, { text: '白鹭' });
  expect(people).toEqual([
    expect.objectContaining({ rid: 'bailu', username: 'bailu', name: '白鹭', t: 'd', search: true }),
  ]);
  // Nobody is found a second time as a person of the server.
  const found = await search(context, { text: '周可' });
  // The chat at hand and the server's answer both fit the text, yet only one entry may remain.
  expect(names(found).filter((name) => name === '周可')).toHaveLength(1);
});

test('filters tell people from rooms', async () => {
  // A filter set to true lets its kind through, so exactly one kind is searched each time.
  const only = (filterUsers: boolean) =>
    localSearch(context, { text: '周', filterUsers, filterRooms: !filterUsers });
  expect(names(await only(true))).toEqual(['周可']);
  expect(names(await only(false))).toEqual(['周可, 唐薇', '周末去爬山']);
});

test('who or what is called just so comes first, though others with the text have newer messages', async () => {
  const talks = ['唐薇', '高远', '方海', '叶子', '苏晴', '罗毅', '段磊'].map((other) => `林一诺, ${other}`);
  // The group talks have type `d` like the direct chat, but three usernames instead of two. The
  // filters must count them as rooms all the same.
  const stored = [
    ...talks.map((fname) => ({ t: 'd', name: fname, fname, usernames: ['demo', 'yinuo', fname] })),
    { t: 'd', name: 'YiNuo', fname: '林一诺', usernames: ['demo', 'yinuo'] },
    { t: 'p', name: 'proekt', fname: 'Проект' },
    { t: 'p', name: 'proekt-2', fname: 'Проект 2' },
    { t: 'd', name: '', fname: '' },
  ];
  // An hour ahead, so these are newer than the server's rooms. Each index is 1 ms older than the
  // one before, which puts the direct chat behind all seven talks by date.
  const newest = Date.now() + 3_600_000;
  await saveBatch(context.database, () =>
    stored.map((room, index) =>
      prepareCreate(context.database.get('subscriptions'), `named-${index}`, (row) =>
        assignFields(row, { ...room, rid: `named-${index}`, roomUpdatedAt: new Date(newest - index) }),
      ),
    ),
  );
  const find = async (text: string, filters = {}) => names(await localSearch(context, { text, ...filters }));

  // Eight rooms fit but seven are given: the exact name first, then the six newest talks.
  expect(await find(' 林一诺 ')).toEqual(['林一诺', ...talks.slice(0, 6)]);
  expect(await find('林一诺', { filterRooms: false })).toEqual(['林一诺']);
  expect(await find('林一诺', { filterUsers: false })).toEqual(talks);
  expect(await find('yinuo')).toEqual(['林一诺']);
  // Upper and lower case must match in Cyrillic too, which SQLite's own `LIKE` does only for
  // ASCII.
  expect(await find('проект')).toEqual(['Проект', 'Проект 2']);
  // Without a text nobody is named, not even a room without a name.
  expect(await find('')).toEqual(talks);
});

test('what is typed in an encrypted room stays here: its members are searched', async () => {
  const [room] = await localSearch(context, { text: '周末去爬山' });
  // Counted beforehand, since earlier tests have already asked the server.
  const asked = (await getCalls(url, 'method spotlight')).length;
  const find = (text: string) => search(context, { text, filterRooms: false, secretRoom: room!.rid });
  expect(names(await find('高'))).toEqual(['高远']);
  expect(await find('周可，带上合同')).toEqual([]);
  expect(await getCalls(url, 'method spotlight')).toHaveLength(asked);
});

test('a newer search ends the wait of an older one, and a failure leaves what is at hand', async () => {
  // Used up in order: the older search gets the delay, the newer one the failure.
  await disturb(url, { call: 'method spotlight', delay: 60_000 }, { call: 'method spotlight', status: 500 });
  const asked = (await getCalls(url, 'method spotlight')).length;
  const older = search(context, { text: '周' });
  // The older call must have reached the server first, or the newer might take the delay meant for
  // it.
  await until(async () => (await getCalls(url, 'method spotlight')).length > asked);
  const newer = search(context, { text: '周末' });
  // Resolves with the rooms at hand instead of sitting out the 60 seconds.
  expect(names(await older)).toEqual(['周可', '周可, 唐薇', '周末去爬山']);
  expect(names(await newer)).toEqual(['周末去爬山']);
  await disturb(url, { call: 'method spotlight', status: 500 });
  // Nothing at hand fits this text, so the failure is passed on instead of an empty list.
  await expect(search(context, { text: '白鹭' })).rejects.toThrow();
});
