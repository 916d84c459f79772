/*
 * Checks how fetchRooms joins the answer of the server with news told meanwhile, and how it
 * notices a server restored from a backup. The client is only a `get` and a clock. fetchRooms
 * resolves to a function that takes the news, so a test can add some after the loading.
 */
import { getDatabase, prepareCreate, saveBatch } from '@/database';

import type { ServerContext } from '../context';
import { fetchRooms } from './fetchRooms';
import { RoomNews } from './RoomNews';

const NOW = Date.parse('2026-03-04T05:00:00Z');
const told = { _id: 's1', rid: 'r1', unread: 0, _updatedAt: new Date(NOW) };

// The news is dated NOW and the server's clock stands at NOW + 2000 ms. An answer dated NOW + 1000
// is newer than the news and wins with unread 1. One dated an hour ahead lies beyond that clock,
// so the news wins with 0.
test.each([
  ['from before the connection was cut gives way to the answer', 1000, 1],
  ['counts over what a clock has dated that ran ahead', 3_600_000, 0],
])('what is told while the list loads %s', async (_, ahead, unread) => {
  const answered = { ...told, unread: 1, _updatedAt: new Date(NOW + ahead).toISOString() };
  const get = async (name: string) => ({
    update: name === 'subscriptions.get' ? [answered] : [],
    remove: [],
  });
  const client = { get, serverTime: () => NOW + 2000 };
  const answer = await fetchRooms(
    { client, database: getDatabase('http://fetch') } as unknown as ServerContext,
    new Date(NOW - 60_000),
  );
  const news = new RoomNews();
  news.addSubscription(told);
  expect(answer(news).subscriptions).toMatchObject([{ unread }]);
});

test('a server that lacks what it told of a room was restored from a backup', async () => {
  const database = getDatabase('http://restored');
  await saveBatch(database, () => [
    prepareCreate(database.get('subscriptions'), 'r1', (row) =>
      Object.assign(row, { _id: 's1', sharedChangedAt: new Date(NOW) }),
    ),
  ]);
  const ask = async (since: number, ...update: object[]) => {
    const get = async (name: string) => ({ update: name === 'rooms.get' ? update : [], remove: [] });
    const client = { get, serverTime: () => NOW + 2000 };
    const answer = await fetchRooms({ client, database } as unknown as ServerContext, new Date(since));
    return answer(new RoomNews()).isRestored;
  };
  // The stored room changed at NOW. Asked for changes since a minute earlier, the server has to
  // name it: if it doesn't, it was restored. Asked since NOW, it may leave the room out.
  const before = NOW - 60_000;
  expect(await ask(before)).toBe(true);
  expect(await ask(before, { _id: 'r1', _updatedAt: new Date(NOW).toISOString() })).toBe(false);
  expect(await ask(NOW)).toBe(false);
});
