/** @jest-environment node */
import {
  act,
  calm,
  changeSettings,
  disturb,
  getCalls,
  logIn,
  openTestServer,
  turn,
  until,
} from '../testSession';

import { Q } from '@nozbe/watermelondb';

import type { SubscriptionRecord } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';
import { store } from '@/store';
import { roomsRequest } from '@/store/actions/rooms';

import type { ServerContext } from '../context';
import { sendTextToRooms } from '../groupSend/groupSend';
import { getHeardRooms } from '../rooms/heardRooms';
import { TIMINGS } from '../rooms/roomsWatcher';
import { editMessage, resendMessage, sendMessage } from './index';
import { findNotes, noteInstantly } from './instantNotes';
import { sendUnfinished } from './unfinished';

// As a browser has it.
const mockKept = new Map<string, string>();
// Jest lifts this call above the imports, and its factory may use the outer map only because the
// name begins with `mock`. The map is touched just when a method is called, by which time it
// exists.
jest.mock('@/platform/instantStore', () => ({
  instantStore: {
    set: (key: string, value: string) => mockKept.set(key, value),
    remove: (key: string) => mockKept.delete(key),
    // Gives a fresh array, so notes can be removed while a caller still walks through what it
    // found.
    find: (prefix: string) =>
      [...mockKept].filter(([key]) => key.startsWith(prefix)).map(([key, value]) => ({ key, value })),
    follow: () => () => {},
  },
}));

const findRoom = async ({ database }: ServerContext, name: string) =>
  (await database.get('subscriptions').query(Q.where('name', name)).fetch())[0];
/**
 * Finds secret messages too, since a row keeps its readable text in `msg` and only its type tells
 * that it is encrypted.
 */
const findText = async ({ database }: ServerContext, msg: string) =>
  (await database.get('messages').query(Q.where('msg', msg)).fetch())[0];

/** Logged in, with rooms of one's own. */
async function start(names: string[], encrypted: boolean) {
  // The setting is changed before the login, and rooms are created only once the store says that
  // encryption is on.
  const url = await openTestServer();
  await changeSettings(url, { E2E_Enable: true });
  const context = await logIn(url);
  await until(() => store.getState().encryption.enabled);
  for (const name of names)
    await context.client.createChannel({
      name,
      users: ['second'],
      type: true,
      encrypted,
      readOnly: false,
      broadcast: false,
    });
  const rooms = await Promise.all(
    names.map(async (name) => {
      // The strict comparison also waits for the row itself: a missing one gives undefined, which
      // is not false.
      await until(async () => (await findRoom(context, name))?.encrypted === encrypted);
      return (await findRoom(context, name))!;
    }),
  );
  await until(() => !store.getState().rooms.isFetching);
  // A call counts once it has reached the server, also while its answer is held back or when it is
  // refused.
  const sent = async () =>
    (await getCalls(url, 'POST chat.sendMessage')).map(({ message }) => message as never as { msg: string });
  return {
    url,
    context,
    rooms,
    sent,
    encrypt: (rid: string, isOn: boolean) =>
      act(url, 'demo', 'method saveRoomSettings', [rid, { encrypted: isOn }]),
  };
}

test('what was written in secret stays so when the encryption is switched off before it leaves', async () => {
  const { url, context, rooms, sent, encrypt } = await start(['secrets', 'others'], true);
  const [room, other] = rooms as [SubscriptionRecord, SubscriptionRecord];
  const rid = room.id;
  // Holds back the answer to the first message, so that the others are still waiting when the
  // encryption is switched off.
  await disturb(url, { call: 'POST chat.sendMessage', delay: 60_000, times: 1 });
  const sending = ['秘密 1', '秘密 2'].map((msg) => sendMessage(context, { rid, msg }));
  // Read with no await after sending, since sendMessage ends its note as soon as the row is
  // stored.
  const [note] = findNotes<{ _id: string }>(context, 'message-');
  const targets = [rid, other.id].map((each) => ({ rid: each, name: each, t: 'channels' as const }));
  const group = sendTextToRooms(context, targets, '秘密 3');
  await until(async () => (await sent()).length === 1);
  for (const each of rooms) await encrypt(each.id, false);
  await until(() => rooms.every(({ encrypted }) => encrypted === false));
  await calm(url);
  expect(await Promise.all(sending)).toEqual([true, true]);
  expect(await group.finished).toEqual([]);

  // As a page leaves it that ends at once.
  noteInstantly(context, 'message-left', { ...note, _id: 'left', msg: '秘密 4' });
  // The copied note carries the type it got while the room was encrypted, though the room is free
  // by now. It makes the fifth call, after two messages and one text sent to two rooms.
  sendUnfinished(context);
  await until(async () => (await sent()).length === 5);

  // Makes the next message fail while its room is encrypted, so that it is sent again only after
  // the room has become free.
  await disturb(url, { call: 'POST chat.sendMessage', status: 500, times: 1 });
  await encrypt(rid, true);
  await until(() => room.encrypted);
  expect(await sendMessage(context, { rid, msg: '秘密 5' })).toBe(false);
  await encrypt(rid, false);
  await until(() => !room.encrypted);
  expect(await resendMessage(context, (await findText(context, '秘密 5'))!)).toBe(true);

  // Five from before, the attempt that got the 500, and the one that sent it again.
  expect(await sent()).toHaveLength(7);
  expect(JSON.stringify(await sent())).not.toContain('秘密');
  // Something newly written in the free room does leave readable, which shows that the check above
  // would have noticed a readable text.
  expect(await sendMessage(context, { rid, msg: '公开' })).toBe(true);
  expect((await sent()).at(-1)!.msg).toBe('公开');
});

test('what is written before the rooms are told of anew first asks for its own', async () => {
  const { url, context, rooms, sent, encrypt } = await start(['plans'], false);
  const rid = rooms[0]!.id;
  const asked = async () => (await getCalls(url, 'GET rooms.info')).length;
  const askedBefore = await asked();
  expect(await sendMessage(context, { rid, msg: '公开' })).toBe(true);
  // As long as the list of rooms is up to date, a message costs no question about its room.
  expect(await asked()).toBe(askedBefore);

  // The room is encrypted while the device is cut off, so its row still says otherwise when the
  // connection is back.
  await turn(url, 'down');
  await until(() => !store.getState().meteor.connected);
  await encrypt(rid, true);
  // Late lists leave time to write while the row is outdated.
  const answersLate = ['GET rooms.get', 'GET subscriptions.get'].map((call) => ({ call, delay: 2500 }));
  // Asked too often, it leaves that to the list.
  await disturb(url, ...answersLate, { call: 'GET rooms.info', status: 429, body: {}, times: 1 });
  await turn(url, 'restore');
  await until(() => store.getState().meteor.connected);
  const edited = (await findText(context, '公开'))!;
  const edit = editMessage(context, { id: edited.id, rid, msg: '秘密 0' });
  const sending = ['秘密 1', '秘密 2'].map((msg) => sendMessage(context, { rid, msg }));
  // An edit is refused when the room turns out to be encrypted by now, whereas new messages are
  // turned into secret ones and sent.
  await expect(edit).rejects.toThrow('switched');
  expect(await Promise.all(sending)).toEqual([true, true]);
  expect(await findText(context, '秘密 1')).toMatchObject({ t: 'e2e', status: MessageStatus.SENT });
  // Edits go out by a call of their own, so both kinds are searched for the readable text.
  const calls = [...(await sent()), ...(await getCalls(url, 'POST chat.update'))];
  expect(JSON.stringify(calls)).not.toContain('秘密');
});

test('a text leaves also where the rooms fail to come and the server was asked too often about its own', async () => {
  const { url, context, rooms, sent } = await start(['plans'], false);
  await turn(url, 'down');
  await until(() => !store.getState().meteor.connected);
  // Neither way of learning about the room works here, and the message must still not wait for
  // ever.
  await disturb(
    url,
    { call: 'GET subscriptions.get', status: 500, body: {}, times: 9 },
    { call: 'GET rooms.info', status: 429, body: {}, times: 1 },
  );
  await turn(url, 'restore');
  await until(() => store.getState().meteor.connected);
  expect(await sendMessage(context, { rid: rooms[0]!.id, msg: '公开' })).toBe(true);
  expect(await sent()).toHaveLength(1);
});

test('what is written before the server tells of changes asks about its room each time', async () => {
  const url = await openTestServer();
  await changeSettings(url, { E2E_Enable: true });
  const { group } = await act<{ group: { _id: string } }>(url, 'demo', 'POST groups.create', {
    name: 'plans',
    members: ['second'],
  });
  const rid = group._id;
  const timing = jest.replaceProperty(TIMINGS, 'hearing', 50);
  // Without an answer to its subscription the device hears of no changes, so what it has stored of
  // a room can't be relied on.
  await disturb(url, { call: 'sub stream-notify-user', delay: 60_000, times: 9 });
  const context = await logIn(url);
  await until(() => store.getState().encryption.enabled);
  await until(async () => (await findRoom(context, 'plans')) && !store.getState().rooms.isFetching);
  expect(await sendMessage(context, { rid, msg: '公开' })).toBe(true);

  await act(url, 'demo', 'method saveRoomSettings', [rid, { encrypted: true }]);
  const sending = sendMessage(context, { rid, msg: '秘密' });
  // One question for each of the two messages. Waiting for the second makes sure it was asked
  // before the stream begins.
  await until(async () => (await getCalls(url, 'GET rooms.info')).length === 2);
  // Its key comes with the next list, which is asked for as soon as the stream begins.
  await calm(url);
  expect(await sending).toBe(true);
  const sent = JSON.stringify(await getCalls(url, 'POST chat.sendMessage'));
  expect(sent).toContain('公开');
  expect(sent).not.toContain('秘密');
  timing.restore();
});

test('what leaves just after its room was encrypted is secret, though that is still to be stored', async () => {
  const { url, context, rooms, sent, encrypt } = await start(['plans'], false);
  const [room] = rooms as [SubscriptionRecord];
  const heard = getHeardRooms(context);
  // Keeps what is heard out of the database, so the row goes on saying that the room is not
  // encrypted.
  const storing = jest.spyOn(heard, 'store').mockImplementation();
  await disturb(url, { call: 'GET rooms.get', delay: 60_000 });
  await encrypt(room.id, true);
  await until(() => heard.sinceLoad.rooms.get(room.id)?.encrypted);
  await sendMessage(context, { rid: room.id, msg: '刚改成加密 1' });
  // The list is asked for anew, and only what is told since is kept beside it.
  store.dispatch(roomsRequest());
  // The new request empties what was heard since the last load. The second message must be secret
  // even without that entry.
  await until(() => !heard.sinceLoad.rooms.has(room.id));
  await sendMessage(context, { rid: room.id, msg: '刚改成加密 2' });
  // Shows that the row was outdated all along, so the secrecy of both messages can't have come
  // from it.
  expect(room.encrypted).toBe(false);
  expect(JSON.stringify(await sent())).not.toContain('刚改成加密');
  storing.mockRestore();
  await calm(url);

  // The way back: the encryption ends while the device is cut off, and what it heard earlier must
  // not keep the room secret.
  await turn(url, 'down');
  await until(() => !store.getState().meteor.connected);
  await encrypt(room.id, false);
  await turn(url, 'restore');
  await until(() => !room.encrypted && !store.getState().rooms.isFetching);
  expect(await sendMessage(context, { rid: room.id, msg: '公开' })).toBe(true);
  expect((await sent()).at(-1)!.msg).toBe('公开');
});
