/** @jest-environment node */
import { act, calm, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { store } from '@/store';

import { followThread } from './followThread';
import { getThreadById, getThreadName } from './lookups';
import { listThreads } from './threads';

/** A room whose 60 threads are on the server alone. */
async function start() {
  const url = await openTestServer();
  const context = await logIn(url);
  const findRoom = async () =>
    (await context.database.get('subscriptions').query(Q.where('name', 'lamp-questions')).fetch())[0];
  // The room can be stored while the list of rooms is still being fetched, so both are waited for.
  await until(async () => (await findRoom()) && !store.getState().rooms.isFetching);
  const room = (await findRoom())!;
  return { url, context, room, rid: room.id, countStored: () => room.threads.fetchCount() };
}

test('threads are loaded page by page, and later brought up to date', async () => {
  const { url, context, room, rid, countStored } = await start();
  const load = listThreads(context, rid);
  const { items, total } = await load(0, 50);
  const syncedAt = room.lastThreadSync;
  expect(syncedAt).toBeInstanceOf(Date);
  expect(total).toBeGreaterThan(50);
  expect((await load(50, 50)).total).toBeLessThan(60);
  expect(await countStored()).toBe(60);
  // Only the first page of a listing sets the time. Were it moved by the second, a change made
  // between the two to a thread of the first page would never be asked for.
  expect(room.lastThreadSync).toEqual(syncedAt);

  const [changed, deleted] = items as [{ _id: string }, { _id: string }];
  await act(url, 'agent', 'POST chat.update', { roomId: rid, msgId: changed._id, text: '换了说法' });
  await act(url, 'agent', 'POST chat.delete', { roomId: rid, msgId: deleted._id });
  // A new listing finds lastThreadSync set, so it asks for the changes alone and answers all that
  // is then stored: 60 less the deleted one. That is why the calls for pages stay at two below.
  expect((await listThreads(context, rid)(0, 50)).items).toHaveLength(59);
  expect((await getThreadById(context, changed._id))?.msg).toBe('换了说法');
  expect(await getThreadById(context, deleted._id)).toBeNull();
  expect(await getCalls(url, 'GET chat.getThreadsList')).toHaveLength(2);
  expect(room.lastThreadSync!.getTime()).toBeGreaterThan(syncedAt!.getTime());
});

test('a thread that was stored on its own hides none of those before it', async () => {
  const { url, context, rid, countStored } = await start();
  const [oldest] = (
    (await act(url, 'demo', 'GET chat.getThreadsList', { rid, offset: 59 })) as { threads: { _id: string }[] }
  ).threads;
  await listThreads(context, rid)(0, 50);
  await getThreadName(context, rid, oldest!._id, '');
  expect(await countStored()).toBe(51);
  const load = listThreads(context, rid);
  const { items } = await load(0, 50);
  // The new listing has answered 51 stored threads, but its position on the server is still 0. It
  // passes over the first page, where all 50 are known, and goes on at 50, where 9 of 10 are new.
  // Starting at items.length, 51, would miss the thread at 50.
  await load(items.length, 50);
  expect(await countStored()).toBe(60);
});

test('who follows a thread changes once the server has agreed', async () => {
  const { url, context, rid } = await start();
  const { items } = await listThreads(context, rid)(0, 50);
  const tmid = items[0]!._id;
  const followers = async () => (await getThreadById(context, tmid))?.replies;
  const before = (await followers())!;
  const userId = store.getState().login.user.id!;
  expect(before).toContain(userId);

  // The status is 200 on purpose: a refusal that stands only in the body must fail too, and leave
  // the followers as they were.
  await disturb(url, { call: 'POST chat.unfollowMessage', status: 200, body: { success: false } });
  await expect(followThread(context, tmid, false)).rejects.toBeTruthy();
  expect(await followers()).toEqual(before);
  await calm(url);
  await followThread(context, tmid, false);
  expect(await followers()).toEqual(before.filter((id) => id !== userId));
  await followThread(context, tmid, true);
  // The user may come back at another place in the list, so order doesn't count. The copies are
  // needed because sort changes its array in place.
  expect([...(await followers())!].sort()).toEqual([...before].sort());
});
