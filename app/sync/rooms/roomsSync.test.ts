/** @jest-environment node */
import { act, calm, disturb, getCalls, logIn, openTestServer, turn, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { assignFields, getDatabase, prepareCreate, saveBatch } from '@/database';
import { AppEventEmitter, type InAppNotification } from '@/lib/appEvents';
import { PreferenceStore } from '@/lib/preferenceStore';
import { TEAMS_MIGRATION_KEY } from '@/lib/storageKeys';
import { store } from '@/store';
import { roomsRequest } from '@/store/actions/rooms';
import { selectServerRequest } from '@/store/actions/server';
import { APP_STATE } from '@/store/actionTypes';

import type { ServerContext } from '../context';
import { loadLatestMessages } from '../messages/history';
import { findServerRecord } from '../session/storedSession';
import { TIMINGS } from './roomsWatcher';

const rooms = () => store.getState().rooms;
/**
 * The app state actions carry nothing but a type, hence the cast.
 */
const moveApp = (type: string) => store.dispatch({ type } as Parameters<typeof store.dispatch>[0]);
/**
 * Null as long as no load has stored its time.
 */
const syncedAt = async (url: string) => (await findServerRecord(url))?.roomsUpdatedAt;

/**
 * The record found is live: WatermelonDB updates the same object, so tests can hold on to it and
 * watch its fields change.
 */
const findRoom = async ({ database }: ServerContext, fname: string) => {
  const records = await database.get('subscriptions').query().fetch();
  return records.find((record) => record.fname === fname);
};

/** Logged in, with all rooms loaded and the live stream on. */
async function start() {
  const url = await openTestServer();
  const context = await logIn(url);
  // `isFetching` alone would also be false before the load has begun; the stored time shows that
  // one has got through.
  await until(async () => (await syncedAt(url)) && !rooms().isFetching);
  // The live stream makes nine subscriptions. Waiting for all of them keeps a test's own events
  // from falling before the stream.
  await until(async () => (await getCalls(url, 'sub stream-notify-user')).length === 9);
  return { url, context };
}

/**
 * Waits for the end of the load, not for its success, so callers look at `failure` themselves. It
 * relies on the request setting `isFetching` at once.
 */
const askAgain = async (allData = false) => {
  store.dispatch(roomsRequest({ allData }));
  await until(() => !rooms().isFetching);
};

test('the first load takes everything, later ones what has changed since', async () => {
  const { url, context } = await start();
  expect(await PreferenceStore.getBoolAsync(url + TEAMS_MIGRATION_KEY)).toBe(true);
  const known = await context.database.get('subscriptions').query().fetchCount();
  expect(known).toBeGreaterThan(15);
  const first = await syncedAt(url);
  const room = (await findRoom(context, '栖木大家庭'))!;
  const left = (await findRoom(context, '今天吃什么'))!;

  // With the line down, one room gets a message and another is left, so the next load that
  // succeeds has both a change and a removal to bring.
  await turn(url, 'down');
  await act(url, 'second', 'POST chat.sendMessage', { message: { rid: room.id, msg: '网断了吗' } });
  await act(url, 'demo', 'POST channels.leave', { roomId: left.id });
  await askAgain();
  expect(rooms().failure).toBe(true);
  // A failed load must not move the time forward, or the next one would skip what happened during
  // the outage.
  expect(await syncedAt(url)).toEqual(first);

  await turn(url, 'restore');
  await askAgain();
  expect(room.lastMessage!.msg).toBe('网断了吗');
  expect(await context.database.get('subscriptions').query().fetchIds()).not.toContain(left.id);
  const calls = await getCalls(url, 'GET subscriptions.get');
  expect(calls[0]).toEqual({});
  // The first call has no date and so takes everything; the last must ask from the first load's
  // time or earlier.
  expect(Date.parse(calls.at(-1)!.updatedSince!)).toBeLessThanOrEqual(+first!);

  // A room that the server knows nothing of. A load of changes would never mention it, so only a
  // full one can clear it away.
  const ghost = prepareCreate(context.database.get('subscriptions'), 'ghost', () => {});
  await saveBatch(context.database, () => [ghost]);
  await askAgain(true);
  expect((await getCalls(url, 'GET rooms.get')).at(-1)).toEqual({});
  // If 20 rooms were known, leaving one makes 19, the ghost makes 20 again, and the full load
  // brings it back to 19.
  expect(await context.database.get('subscriptions').query().fetchCount()).toBe(known - 1);
});

test('a device that has lost its rooms asks for all of them', async () => {
  const { url, context } = await start();
  // The preference that marks a full load and the server's record lie outside this database and
  // survive. Only the missing rooms tell `loadRooms` to ask without a date.
  await context.database.write(() => context.database.unsafeResetDatabase());
  await askAgain();
  expect((await getCalls(url, 'GET subscriptions.get')).at(-1)).toEqual({});
  expect(await context.database.get('subscriptions').query().fetchCount()).toBeGreaterThan(15);
});

test('others’ messages show by themselves, and a removal right after a change holds', async () => {
  const { url, context } = await start();
  const room = (await findRoom(context, '栖木大家庭'))!;
  // Copied now, because `room` itself changes when the message arrives.
  const { unread } = room;
  const notified: InAppNotification[] = [];
  const removed: string[] = [];
  AppEventEmitter.on('NotificationInApp', (notification) => notified.push(notification));
  AppEventEmitter.on('ROOM_REMOVED', ({ rid }) => removed.push(rid));

  const { username } = store.getState().login.user;
  const write = (msg: string) =>
    act(url, 'second', 'POST chat.sendMessage', { message: { rid: room.id, msg } });
  await write(`@${username} 看一下`);
  await until(() => room.unread === unread + 1 && room.lastMessage!.msg?.includes('看一下'));
  expect(room.lastMessage!.ts).toMatch(/^\d{4}-/);
  expect(notified[0]).toMatchObject({ title: '栖木大家庭', payload: { rid: room.id } });

  await write('再见');
  // The removal follows closely on the message, so that storing the one can run into the other.
  await new Promise((resolve) => setTimeout(resolve, 100));
  const userId = store.getState().login.user.id;
  await act(url, 'admin', 'POST channels.kick', { roomId: room.id, userId });
  await until(() => removed.includes(room.id));
  // A late write of the message could bring the room back after its removal; checking at once
  // would not notice.
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect(await findRoom(context, '栖木大家庭')).toBeUndefined();
  // The object still holds its last values although its record is gone, so the message id can be
  // read from it.
  expect(await context.database.get('messages').query().fetchIds()).not.toContain(room.lastMessage!._id);
});

test('a removal counts although an older answer comes after it', async () => {
  const { url, context } = await start();
  const room = (await findRoom(context, '栖木大家庭'))!;
  // Taken before the removal, so it still lists the room. The server gives this answer to the next
  // load, 500 ms late.
  const answer = await context.client.get<object>('subscriptions.get');
  await disturb(url, { call: 'GET subscriptions.get', body: answer, delay: 500 });
  const loading = askAgain(true);
  // The login's load, the direct call above and the load just asked for make three. Only then is
  // the user removed, between the question and its answer.
  await until(async () => (await getCalls(url, 'GET subscriptions.get')).length === 3);
  const userId = store.getState().login.user.id;
  await act(url, 'admin', 'POST channels.kick', { roomId: room.id, userId });
  await loading;
  await until(async () => !(await findRoom(context, '栖木大家庭')));
});

test('a load that the background cuts off goes on in front', async () => {
  const { url, context } = await start();
  const room = (await findRoom(context, '栖木大家庭'))!;
  // Long enough that the answer is still on its way when the app goes to the background.
  await disturb(url, { call: 'GET rooms.get', delay: 60_000 });
  store.dispatch(roomsRequest({ allData: true }));
  await until(async () => (await getCalls(url, 'GET rooms.get')).length === 2);
  expect(rooms().refreshing).toBe(true);
  moveApp(APP_STATE.BACKGROUND);
  // No wait is needed: the background action ends the race in `roomsWatcher`, which reports the
  // cancelled load in the same turn.
  expect(rooms()).toMatchObject({ refreshing: false, isFetching: false });
  // By then the answer has come, and is older than this.
  await calm(url);
  await new Promise((resolve) => setTimeout(resolve, 700));
  await act(url, 'second', 'POST chat.sendMessage', { message: { rid: room.id, msg: '还在吗' } });
  await until(() => room.lastMessage?.msg === '还在吗');
  moveApp(APP_STATE.FOREGROUND);
  // The saga `askAgain` was waiting for this action and puts the request at once.
  expect(rooms().isFetching).toBe(true);
  await until(() => !rooms().isFetching);
  expect(rooms().failure).toBe(false);
  expect(room.lastMessage!.msg).toBe('还在吗');
  // Still the login's call and the one cut off: `downloadRooms` hands the kept download to the new
  // load. The message heard in the background must outlast that older answer.
  expect(await getCalls(url, 'GET rooms.get')).toHaveLength(2);
});

test('a load that a busy server refuses runs again by itself', async () => {
  const { url } = await start();
  await disturb(url, { call: 'GET rooms.get', status: 429, body: { success: false } });
  // Comes before the request, since the same action during a load would cut it off. The load then
  // fails with the app in the background, and its repetition waits for the foreground.
  moveApp(APP_STATE.BACKGROUND);
  await askAgain();
  expect(rooms().failure).toBe(true);
  // A load that fails in front would only run again after a while.
  moveApp(APP_STATE.FOREGROUND);
  await until(() => !rooms().isFetching);
  expect(rooms().failure).toBe(false);
  // The login's load, the refused one and its repetition.
  expect(await getCalls(url, 'GET rooms.get')).toHaveLength(3);
});

test('a list that takes long on a slow line is asked for once', async () => {
  const { url } = await start();
  const timings = [jest.replaceProperty(TIMINGS, 'limit', 200), jest.replaceProperty(TIMINGS, 'pause', 50)];
  // Set for many calls, so that a repeated question would be just as slow as the first.
  await disturb(url, { call: 'GET rooms.get', delay: 500, times: 100 });
  store.dispatch(roomsRequest({ allData: true }));
  // A load that is given up also ends `isFetching`, so only both conditions together mean success.
  await until(() => !rooms().isFetching && !rooms().failure);
  expect(await getCalls(url, 'GET rooms.get')).toHaveLength(2);
  timings.forEach((timing) => timing.restore());
});

test('of a room that the user was removed from meanwhile nothing stays, and its screen hears of it', async () => {
  const { url, context } = await start();
  const removed: string[] = [];
  AppEventEmitter.on('ROOM_REMOVED', ({ rid }) => removed.push(rid));
  const room = (await findRoom(context, '栖木大家庭'))!;
  await loadLatestMessages(context, { rid: room.id });
  // Counted twice below; each count queries the database anew.
  const stored = context.database.get('messages').query(Q.where('rid', room.id));
  expect(await stored.fetchCount()).toBeGreaterThan(1);
  // Without a connection the removal can't be heard live, and the device has to find out
  // afterwards.
  await turn(url, 'down');
  await act(url, 'admin', 'POST channels.kick', { roomId: room.id, userId: store.getState().login.user.id });
  await turn(url, 'restore');
  // The test asks for no load here: the renewed connection has to bring it about.
  await until(async () => !(await findRoom(context, '栖木大家庭')));
  expect(await stored.fetchCount()).toBe(0);
  await until(() => removed.includes(room.id));
});

test('a room of which only the user’s part came gets the rest although it hasn’t changed', async () => {
  const { url, context } = await start();
  const room = (await findRoom(context, '栖木大家庭'))!;
  const { topic, lastMessage } = room;
  expect(topic).toBeTruthy();
  // Leaves the record as if only the user's subscription had been stored, without what the room
  // itself adds.
  const lose = () =>
    room.prepareUpdate(() => assignFields(room, { muted: null, topic: null, lastMessage: null }));
  await saveBatch(context.database, () => [lose()]);
  await disturb(url, { call: 'GET rooms.info', status: 503, body: {} });
  // Asks only for changes, and this room has none, so `loadRooms` must find it among the
  // incomplete ones. The 503 above must not keep it from being completed.
  await askAgain();
  await until(() => room.topic === topic);
  expect(room.lastMessage?.msg).toBe(lastMessage!.msg);
});

// The stream begins after 1500 ms. With a limit of 2000 the load waits for it; with 50 the load
// starts first, the count of renewals then differs, and `handleRoomsRequest` loads once more.
test.each([
  { hearing: TIMINGS.hearing, begins: 'in time' },
  { hearing: 50, begins: 'late' },
])('what happens until the stream begins is not missed where it does so $begins', async ({ hearing }) => {
  const url = await openTestServer();
  // Replaced before the login, because the login's own load already reads it.
  const timing = jest.replaceProperty(TIMINGS, 'hearing', hearing);
  await disturb(url, { call: 'sub stream-notify-user', delay: 1500, times: 9 });
  const context = await logIn(url);
  // The rooms must have been asked for before the message is sent, or the first answer could
  // simply contain it.
  await until(async () => (await getCalls(url, 'GET rooms.get')).length);
  await until(() => findRoom(context, '栖木大家庭'));
  const room = (await findRoom(context, '栖木大家庭'))!;
  await act(url, 'second', 'POST chat.sendMessage', { message: { rid: room.id, msg: '谁在' } });
  await until(() => room.lastMessage?.msg === '谁在');
  timing.restore();
});

test('a load goes on when its server is chosen again, and knows an empty list from none', async () => {
  const url = await openTestServer();
  const nothing = { update: [], remove: [] };
  await disturb(
    url,
    { call: 'GET subscriptions.get', body: nothing, delay: 500 },
    { call: 'GET rooms.get', body: nothing },
  );
  await logIn(url);
  await until(async () => (await getCalls(url, 'GET subscriptions.get')).length);
  // Chosen while the answer is held back for 500 ms, so the load is still under way.
  store.dispatch(selectServerRequest(url));
  // An empty answer has no date, so the epoch is stored. As a `Date` it is truthy, which tells a
  // finished load of nothing from none at all.
  await until(async () => (await syncedAt(url)) && !rooms().isFetching);
  expect(rooms().failure).toBe(false);
});

test('rooms of a server that was left reach no other', async () => {
  const first = await openTestServer();
  const second = await openTestServer();
  // Known only from the first server's delayed answer, so wherever it turns up, it came from
  // there.
  const late = { _id: 's', rid: 'late', t: 'c', name: 'late', open: true };
  await disturb(first, {
    call: 'GET subscriptions.get',
    body: { update: [late], remove: [] },
    delay: 60_000,
  });
  await logIn(first);
  await until(async () => (await getCalls(first, 'GET subscriptions.get')).length);
  await logIn(second, 'second');
  await until(async () => (await syncedAt(second)) && !rooms().isFetching);
  // Lets the held answer go while the second server is the current one; the pause after it gives a
  // wrong write time to happen.
  await calm(first);
  await new Promise((resolve) => setTimeout(resolve, 500));
  for (const url of [first, second]) {
    expect(await getDatabase(url).get('subscriptions').query().fetchIds()).not.toContain('late');
  }
  // Neither the time nor the mark of a full load may be set, or the next login there would ask for
  // changes only and miss the rooms never stored.
  expect(await syncedAt(first)).toBeNull();
  expect(await PreferenceStore.getBoolAsync(first + TEAMS_MIGRATION_KEY)).toBeNull();
});
