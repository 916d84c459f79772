/** @jest-environment node */
import { act, calm, disturb, getCalls, logIn, openTestServer, turn, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { type MessageRecord, prepareCreate, saveBatch } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';
import { networkFailure } from '@/platform/failure';
import { runInOnePage } from '@/platform/onePage';
import { store } from '@/store';
import { setUser } from '@/store/actions/login';
import { setRoomInFront, userTyping } from '@/store/actions/room';
import { roomsRequest } from '@/store/actions/rooms';
import { APP_STATE } from '@/store/actionTypes';

import { type ServerContext, setContext } from '../context';
import { findUnsent } from '../session/findUnsent';
import { deleteLocalMessage } from './deleteLocalMessage';
import { followRoom } from './followRoom';
import {
  loadLatestMessages,
  loadMessagesForRoom,
  loadNextMessages,
  loadSurroundingMessages,
  refreshMessages,
  loadThreadMessages,
} from './history';
import { toldTitle } from './lookups';
import { MESSAGE_TYPE_ANY_LOAD, MESSAGE_TYPE_LOAD_NEXT_CHUNK } from './markers';
import { readMessages, TIMINGS } from './readMessages';
import { resendMessage, sendMessage } from './sendMessage';
import type { MessagePayload } from './types';
import { awaitUnfinished, failUnfinished, sendUnfinished } from './unfinished';

/**
 * One shape serves both kinds of answer: a history call fills messages, a send fills message. Read
 * just the member that belongs to the call made, since the cast in start checks nothing.
 */
type Reply = { messages: MessagePayload[]; message: MessagePayload };

/**
 * Waits in real time. Where a test shows that something does not happen, there is no event to wait
 * for with until, so it gives the unwanted thing time to occur.
 */
const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/**
 * Oldest first, with the marker rows among the messages: at(-1) is the newest row and [0] the
 * oldest. Comparing the ids of these rows therefore also tells whether a marker is left.
 */
const rowsOf = ({ database }: ServerContext, rid: string) =>
  database.get('messages').query(Q.where('rid', rid), Q.sortBy('ts', Q.asc)).fetch();
/**
 * An ordinary message may have no t. The empty string put in its place is not in the list, so such
 * a row counts as a message.
 */
const isMarker = ({ t }: MessageRecord) => MESSAGE_TYPE_ANY_LOAD.includes(t ?? '');
const textsOf = async (context: ServerContext, rid: string) =>
  (await rowsOf(context, rid)).filter((row) => !isMarker(row)).map(({ msg }) => msg);
/**
 * Where several rows have the same text, the oldest is given; without a match the result is
 * undefined, which lets until go on waiting.
 */
const findText = async (context: ServerContext, rid: string, text: string) =>
  (await rowsOf(context, rid)).find(({ msg }) => msg === text);

/**
 * Filled by follow and by tests that follow a second room. splice(0) empties the list while
 * handing it over, so no later test stops the same follower again. A test may also have called
 * stop itself, so stop has to bear a second call.
 */
const stops: (() => void)[] = [];
afterEach(() => stops.splice(0).forEach((stop) => stop()));

/** Logged in, with a room whose history is on the server alone. */
async function start(name = 'design') {
  const url = await openTestServer();
  const context = await logIn(url);
  // Queries anew at each call, because the subscription is stored some time after the login and a
  // result taken once would stay empty.
  const findRoom = async () =>
    (await context.database.get('subscriptions').query(Q.where('name', name)).fetch())[0];
  // Both conditions are needed: the row has to be there for its id to be read, and the fetching of
  // the list has to be over so that it doesn't write into the room while a test is running.
  await until(async () => (await findRoom()) && !store.getState().rooms.isFetching);
  const room = (await findRoom())!;
  const rid = room.id;
  // The server has separate history calls by type of room: type c is read through
  // channels.history, the others here through groups.history.
  const family = room.t === 'c' ? 'channels' : 'groups';
  const as = async (user: string, call: string, params: object) =>
    (await act(url, user, call, params)) as Reply;
  return {
    url,
    context,
    room,
    rid,
    // The second user writes, so for the logged-in user this is news from someone else. more is
    // spread last and can set _id, tmid or other fields; the id returned is the one the server
    // answered with.
    write: async (msg: string, more = {}) =>
      (await as('second', 'POST chat.sendMessage', { message: { rid, msg, ...more } })).message._id,
    change: (call: string, msgId: string, text?: string) =>
      as('second', `POST chat.${call}`, { roomId: rid, msgId, text }),
    // The server gives the newest first; reversed, the list has the order of rowsOf and the two
    // can be compared directly. The count of 1000 is far above the app's page of 50, so that one
    // call brings the whole history of these rooms.
    onServer: async () =>
      (await as('demo', `GET ${family}.history`, { roomId: rid, count: 1000 })).messages.reverse(),
    // The order matters: the latest messages are loaded once the server has both subscriptions, so
    // a message written in between is either heard or loaded. The wait is for exactly two calls,
    // so this has to come before the test follows any other room.
    follow: async () => {
      store.dispatch(setRoomInFront({ rid }));
      const { stop } = followRoom(context, rid);
      stops.push(stop);
      await until(async () => (await getCalls(url, 'sub stream-notify-room')).length === 2);
      await loadLatestMessages(context, { rid });
      return stop;
    },
  };
}

test('history comes page by page without a gap, also past messages that were stored before', async () => {
  const { url, context, rid, room, write, change, onServer } = await start('mist-launch');
  const all = (await onServer()).map(({ _id }) => _id);
  expect(all.length).toBeGreaterThan(100);
  // Plays the user reaching a marker. The first marker is the oldest one, and the page to load is
  // chosen by that row.
  const load = async () => {
    const marker = (await rowsOf(context, rid)).find(isMarker);
    await loadMessagesForRoom(context, { rid, t: 'p', loaderItem: marker });
    return marker;
  };

  await loadLatestMessages(context, { rid });
  const calls = await getCalls(url, 'GET groups.history');
  // Parameters of a GET call are recorded as text, hence '50' and not 50.
  expect(calls.at(-1)).toEqual({ roomId: rid, count: '50' });
  expect(await textsOf(context, rid)).toHaveLength(50);

  // An old one is edited while nobody listens: it arrives alone, just where the next page ends.
  const edge = (await onServer()).at(-99)!;
  // The edit is made in the name of the message's own author, whoever that is in the prepared
  // history.
  const { username } = edge.u as { username: string };
  await act(url, username, 'POST chat.update', { roomId: rid, msgId: edge._id, text: '改过' });
  const sent = await write('新的');
  await loadLatestMessages(context, { rid });
  // The edited message is the 99th from the end and the first page reached the 50th, so it now
  // stands as the oldest row with 48 messages missing between it and the page. The paging below
  // has to fill that gap and not take the stored row for its far edge.
  expect((await textsOf(context, rid))[0]).toBe('改过');
  const [{ lastUpdate }] = (await getCalls(url, 'GET chat.syncMessages')) as [{ lastUpdate: string }];
  // Changes are asked for from at least half a second before now, which leaves an overlap with
  // what was loaded already. Starting at the present moment could pass over a change made just
  // before.
  expect(new Date(lastUpdate).getTime()).toBeLessThan(Date.now() - 500);
  expect(room.lastOpen!.getTime()).toBeLessThan(Date.now());

  // Goes on until no marker is left. The bound turns a marker that keeps coming back into a
  // failure instead of an endless loop.
  for (let page = 0; (await rowsOf(context, rid)).some(isMarker); page++) {
    expect(page).toBeLessThan(5);
    await load();
  }
  // One comparison covers order, gaps, duplicates and leftover markers. all was read before the
  // new message was written, so its id is appended.
  expect((await rowsOf(context, rid)).map(({ id }) => id)).toEqual([...all, sent]);
  // Nobody follows the room here, so the deletion can arrive just through the changes that the
  // next load asks for.
  await change('delete', sent);
  await loadLatestMessages(context, { rid });
  expect((await rowsOf(context, rid)).map(({ id }) => id)).toEqual(all);
});

test('a room loaded anew gets back what it lost, and nothing above the place where older messages are loaded', async () => {
  const { url, context, rid, onServer } = await start('mist-launch');
  await loadLatestMessages(context, { rid });
  const before = (await rowsOf(context, rid)).map(({ id }) => id);
  const lost = (await rowsOf(context, rid)).at(-1)!;
  // Removes the row itself instead of marking it as deleted, so nothing in the database tells that
  // the message was ever there.
  await context.database.write(() => lost.destroyPermanently());
  await refreshMessages(context, { rid });
  // The marker is among these ids too: it has to stand where it stood, with no older message put
  // above it.
  expect((await rowsOf(context, rid)).map(({ id }) => id)).toEqual(before);
  const [{ lastUpdate }] = (await getCalls(url, 'GET chat.syncMessages')) as [{ lastUpdate: string }];
  const oldest = (await onServer()).at(-50)!;
  // The 50th message from the end is the oldest of the loaded page. Asking from before its date
  // covers the whole page, wherever in it something was lost.
  expect(Date.parse(lastUpdate)).toBeLessThan(new Date(oldest.ts as string).getTime());
});

test('what can’t be stored keeps nothing else of its page out', async () => {
  const { url, context, rid, onServer } = await start();
  const messages = await onServer();
  // Two entries are unusable: one is no object at all, the other has a date that can't be parsed.
  // They stand at the two ends of the page, with the good messages between them.
  const page = [null, ...messages, { ...messages[0], _id: 'undated', ts: 'soon' }];
  await disturb(url, { call: 'GET groups.history', body: { success: true, messages: page } });
  await loadLatestMessages(context, { rid });
  // The good messages are stored in full and in order, and neither a marker nor the undated copy
  // is among the rows.
  expect((await rowsOf(context, rid)).map(({ id }) => id)).toEqual(messages.map(({ _id }) => _id));
});

test('an id that can’t be borne leaves out its own message alone, and so does its deletion', async () => {
  const { url, context, rid, write, change, follow } = await start();
  const known = await write('已知');
  // Four ids that are refused: one with a NUL after a known id, one with half of a surrogate pair,
  // one of 20,000 characters, and one that begins like the id of a marker row.
  const ids = [`${known}\0x`, 'half \ud800', 'L'.repeat(20_000), `load-more-${known}`];
  // These look odd but can be stored: quotes with SQL in them, the name of a property that plain
  // objects inherit, and letters beyond ASCII. Code that builds queries or lookup objects from ids
  // has to carry them unchanged.
  const others = [`'"); drop table messages; --`, '__proto__', '中文'];
  const isLoaded = async (text: string) => !!(await findText(context, rid, text));
  // They share one text, so a single filter on it tells later which of the seven were stored.
  for (const _id of [...others, ...ids]) await write('怪', { _id });

  // The last message of its room comes with the list.
  store.dispatch(roomsRequest({ allData: true }));
  await until(() => !store.getState().rooms.isFetching);
  // One unusable last message must not make the whole list of rooms fail.
  expect(store.getState().rooms.failure).toBe(false);
  await loadLatestMessages(context, { rid });
  const found = (await rowsOf(context, rid)).filter(({ msg }) => msg === '怪').map(({ id }) => id);
  // The usable ones were written first and in this order, so the rows sorted by date have to equal
  // the list exactly.
  expect(found).toEqual(others);

  await follow();
  await write('怪', { _id: 'live\0' });
  // Comes after the refused message on the same stream. Its arrival shows that the stream was
  // still being handled and that the other has had its turn.
  await write('听到了');
  await until(() => isLoaded('听到了'));
  await change('delete', 'live\0');
  // While the connection is down the deletions can't be heard one by one, so they arrive together
  // in the answer to the request for changes.
  await turn(url, 'down');
  for (const _id of [...others, ...ids]) await change('delete', _id);
  await write('还有');
  await turn(url, 'restore');
  await until(() => isLoaded('还有'));
  expect(await isLoaded('怪')).toBe(false);
  // One of the deleted ids is this message's id followed by NUL and x. If an id were cut at the
  // NUL, that deletion would take this message along.
  expect(await isLoaded('已知')).toBe(true);
});

test('a date still to come, told now or stored before, hides nothing that is written until then', async () => {
  const { url, context, rid, room, write } = await start();
  const tomorrow = new Date(Date.now() + 24 * 3_600_000);
  await loadLatestMessages(context, { rid });
  const [message] = (await rowsOf(context, rid)).slice(-1);
  // Both dates lie a day ahead, the one it is sorted by and the one it was changed at, because
  // either could be taken for the time of the last look.
  const early = { _id: 'early', rid, msg: '明天', ts: tomorrow, _updatedAt: tomorrow, u: message!.u };
  // Just the next request for changes gets this answer; the loads after it have to reach the real
  // server.
  await disturb(url, {
    call: 'GET chat.syncMessages',
    body: { success: true, result: { updated: [early], deleted: [] } },
    times: 1,
  });
  await loadLatestMessages(context, { rid });
  expect((await findText(context, rid, '明天'))!.ts).toEqual(tomorrow);
  await write('现在');
  await loadLatestMessages(context, { rid });
  // Had tomorrow's date been kept as the time to ask from, the server would have answered that
  // nothing has changed since, and this message would be missing for a day.
  expect(await textsOf(context, rid)).toContain('现在');

  // As earlier releases left it.
  await saveBatch(context.database, () => [room.prepareUpdate((row) => void (row.lastOpen = tomorrow))]);
  await write('后来');
  await loadLatestMessages(context, { rid });
  expect(await textsOf(context, rid)).toContain('后来');
  // The stored date is also brought back into the past, so the load repairs it for good and
  // doesn't merely pass over it once.
  expect(room.lastOpen!.getTime()).toBeLessThan(Date.now());
});

test('changes are asked for since no earlier than the latest page begins: others would stand above its gap', async () => {
  const { url, context, rid, write } = await start();
  // With pages of 50, the first load holds the messages 11 to 60 and leaves 1 to 10 on the server.
  for (let number = 1; number <= 60; number++) await write(`${number}`);
  await loadLatestMessages(context, { rid });
  // The oldest message of that page, 60 - 50 + 1 = 11, so its date marks where the gap begins.
  const { ts } = (await findText(context, rid, '11'))!;
  await loadLatestMessages(context, { rid });
  await loadLatestMessages(context, { rid });
  const asked = await getCalls(url, 'GET chat.syncMessages');
  const isInPage = asked.map(({ lastUpdate }) => new Date(lastUpdate!) >= ts);
  // Three loads made two requests for changes: the first, with no page loaded yet, needed none.
  // Neither of the two reaches back before message 11.
  expect(isInPage).toEqual([true, true]);
});

test.each([
  ['', []],
  [', and no reply below it comes again', ['回复']],
])('a message goes that a restored server has lost, whatever has changed since%s', async (_, replies) => {
  const { url, context, rid, room, write } = await start();
  const tmid = await write('还在');
  // Keeps the dates at least 10 ms apart. The lost message is dated 1 ms after the head, so this
  // pause makes it fall between the head and the reply.
  await pause(10);
  for (const reply of replies) await write(reply, { tmid });
  await loadLatestMessages(context, { rid });
  const newest = (await findText(context, rid, '还在'))!;
  // Exists on this device alone. It is stored as SENT, so its absence from the server means that
  // it was lost there and not that it still has to go out.
  const lost = prepareCreate(context.database.get('messages'), 'lost', (row) => {
    row.subscription.id = rid;
    Object.assign(row, {
      msg: '没了',
      ts: new Date(+newest.ts + 1),
      u: newest.u,
      status: MessageStatus.SENT,
    });
  });
  // Half a second after the newest message, and so later than the lost one as well: changes since
  // then would say nothing about it.
  const lastOpen = new Date(+newest.ts + 500);
  await saveBatch(context.database, () => [
    lost,
    room.prepareUpdate((row) => void (row.lastOpen = lastOpen)),
  ]);
  await write('后来');
  await loadLatestMessages(context, { rid });
  const texts = await textsOf(context, rid);
  // Without a reply the last two rows are compared, with one the last three. The lost message
  // would stand right after the head and so would show up here.
  expect(texts.slice(-2 - replies.length)).toEqual(['还在', ...replies, '后来']);
  const [asked] = await getCalls(url, 'GET chat.syncMessages');
  // Without a reply the changes are asked for from before lastOpen, with one they are not: a reply
  // that was already stored is not fetched once more.
  expect(new Date(asked!.lastUpdate!) < lastOpen).toBe(!replies.length);
});

test('around an old message the gaps close both ways', async () => {
  const { context, rid, onServer } = await start('mist-launch');
  const all = (await onServer()).map(({ _id }) => _id);
  await loadLatestMessages(context, { rid });
  // Message 30 lies well before the latest 50, so the history is now in two pieces with a gap
  // between them and another before the older piece.
  await loadSurroundingMessages(context, { messageId: all[30]!, rid });
  // Six rounds are the limit. If a gap is still open after them, its marker makes the comparison
  // at the end fail.
  for (let page = 0; page < 6; page++) {
    const marker = (await rowsOf(context, rid)).filter(isMarker).at(-1);
    if (!marker) break;
    // A marker is loaded in its own direction: from a next chunk towards newer messages, from the
    // others towards older ones.
    if (marker.t === MESSAGE_TYPE_LOAD_NEXT_CHUNK)
      await loadNextMessages(context, { rid, loaderItem: marker });
    else {
      // The newest marker can belong to the latest page while a next chunk waits further up. That
      // one is loaded first, so the gap in the middle closes from its older side; older messages
      // are loaded once no next chunk is left.
      const next = (await rowsOf(context, rid)).find(({ t }) => t === MESSAGE_TYPE_LOAD_NEXT_CHUNK);
      await (next
        ? loadNextMessages(context, { rid, loaderItem: next })
        : loadMessagesForRoom(context, { rid, t: 'p', loaderItem: marker }));
    }
  }
  expect((await rowsOf(context, rid)).map(({ id }) => id)).toEqual(all);
});

test.each([
  ['among what was loaded around it', true],
  ['that was stored alone', false],
])('after an old message %s was marked as unread, no gap is left behind it', async (_, isAround) => {
  const { url, context, rid, room, onServer } = await start('mist-launch');
  const all = (await onServer()).map(({ _id }) => _id);
  await loadLatestMessages(context, { rid });
  const id = all[40]!;
  if (isAround) await loadSurroundingMessages(context, { messageId: id, rid });
  else {
    // A reaction changes the old message on the server, so the next request for changes brings it
    // alone, without its neighbours.
    await act(url, 'second', 'POST chat.react', { messageId: id, emoji: ':heart:', shouldReact: true });
    await loadLatestMessages(context, { rid });
  }
  const { ts } = (await rowsOf(context, rid)).find((row) => row.id === id)!;
  // Marking a message as unread moves the time of the last look back to that message. Here the
  // date is set directly.
  await saveBatch(context.database, () => [room.prepareUpdate((row) => void (row.lastOpen = ts))]);
  await loadLatestMessages(context, { rid });
  const rows = await rowsOf(context, rid);
  const ids = rows.map((row) => row.id);
  // The message has index 40, so what follows it has to be everything from 41 on. A marker or a
  // missing message among the later rows would break the equality.
  expect(ids.slice(ids.indexOf(id) + 1)).toEqual(all.slice(41));
  // Since the rows behind the message hold no marker, the one that remains stands before it, where
  // older history can still be loaded.
  expect(rows.filter(isMarker)).toHaveLength(1);
});

test('a sent message stands there at once, and stays one', async () => {
  const { url, context, rid, onServer, follow } = await start();
  await follow();
  // Holds the request far longer than the test lasts, so that the row can be looked at while it is
  // under way; calm lifts the delay.
  await disturb(url, { call: 'POST chat.sendMessage', delay: 60_000 });
  const sending = sendMessage(context, { rid, msg: '马上到 @second' });
  await until(() => findText(context, rid, '马上到 @second'));
  const row = (await findText(context, rid, '马上到 @second'))!;
  expect(row).toMatchObject({ status: MessageStatus.TEMP, id: expect.stringMatching(/^\w{17}$/) });
  await calm(url);
  await sending;
  // The row was fetched before the answer came and is not fetched again: the record is updated in
  // place, and views that hold it see the new status.
  expect(row.status).toBe(MessageStatus.SENT);
  expect(row.mentions).toMatchObject([{ username: 'second' }]);
  // Leaves time for the message to come back from the server over the stream, which is when a
  // second row could appear.
  await pause(900);
  const server = await onServer();
  expect(server.at(-1)!._id).toBe(row.id);
  // Compared with toBe: the newest message is the very record made at sending, neither a copy nor
  // a replacement with the same id.
  expect((await rowsOf(context, rid)).filter((each) => !isMarker(each)).at(-1)).toBe(row);
});

test('what is written next goes out while the database is still busy', async () => {
  const { url, context, rid } = await start();
  await disturb(url, { call: 'POST chat.sendMessage', delay: 300 });
  const sending = ['先说', '再说'].map((msg) => sendMessage(context, { rid, msg }));
  await until(() => findText(context, rid, '再说'));
  let free!: () => void;
  // The database runs one writer at a time, so this one holds up the others until free is called.
  // The status of the first message can't be stored meanwhile.
  const storing = context.database.write(() => new Promise<void>((resolve) => (free = resolve)));
  // The second request leaves while the writer still holds the database. If sending waited for the
  // first message's status to be stored, the count would stay at one.
  await until(async () => (await getCalls(url, 'POST chat.sendMessage')).length === 2);
  free();
  await storing;
  expect(await Promise.all(sending)).toEqual([true, true]);
});

test('a message shows while the database is still busy, and is stored below what that wrote', async () => {
  const { url, context, rid } = await start();
  await disturb(url, { call: 'POST chat.sendMessage', status: 500 });
  const messages = context.database.get('messages');
  // Queued before the message is sent, so its row is stored first even though it waits 50 ms.
  const storing = context.database.write(async () => {
    await pause(50);
    const ahead = prepareCreate(messages, 'ahead', (row) => {
      row.subscription.id = rid;
      // Dated a minute ahead, so a message that merely took the present time would be sorted above
      // it.
      row.ts = new Date(Date.now() + 60_000);
    });
    await context.database.batch(ahead);
  });
  const shown: object[] = [];
  const sending = sendMessage(context, { rid, msg: '先看到' }, (rows) => shown.push(...rows));
  // There is no await since the call, so the row has to be handed over at once, before sendMessage
  // first waits for anything.
  expect(shown).toMatchObject([{ msg: '先看到', status: MessageStatus.TEMP }]);
  // Asked for while the message is shown but not yet stored. The answer has to include it, or a
  // message written at such a moment would be overlooked.
  const unsent = findUnsent(context);
  await Promise.all([storing, sending]);
  expect(await unsent).toMatchObject([{ text: '先看到' }]);
  // The row that was shown is the one that is stored, and it now comes after the row dated a
  // minute ahead: its date is moved past that one when its turn to be written comes.
  expect((await rowsOf(context, rid)).slice(-2)).toEqual([
    expect.objectContaining({ id: 'ahead' }),
    shown[0],
  ]);
});

test('where the clock is behind, a message shows no earlier than the last one of its room', async () => {
  const { context, rid, room } = await start();
  // The device's clock stands one hour before the last message of the room. Taking its time as it
  // is would place the new message far up in the history.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(+room.roomUpdatedAt - 3_600_000);
  const shown: { ts: Date }[] = [];
  const sending = sendMessage(context, { rid, msg: '刚写' }, (rows) => shown.push(...rows));
  // The date is chosen before sendMessage first waits, so the true clock can return right away and
  // the rest of the sending runs on it.
  clock.mockRestore();
  expect(+shown[0]!.ts).toBeGreaterThan(+room.roomUpdatedAt);
  await sending;
});

test('a refused message is kept, and sent again as the same one', async () => {
  const { url, context, rid, onServer, follow } = await start();
  await follow();
  await disturb(url, { call: 'POST chat.sendMessage', status: 500 });
  await sendMessage(context, { rid, msg: '再试一次' });
  const row = (await findText(context, rid, '再试一次'))!;
  expect(row.status).toBe(MessageStatus.ERROR);
  // Its row still offers both.
  const presses = [
    resendMessage(context, row),
    resendMessage(context, row),
    deleteLocalMessage(context, row),
  ];
  // Pressed at the same moment, the two resends both report success and the deletion reports
  // false: a message that is under way can't be deleted locally.
  expect(await Promise.all(presses)).toEqual([true, true, false]);
  expect(row.status).toBe(MessageStatus.SENT);
  expect((await onServer()).filter(({ msg }) => msg === '再试一次')).toMatchObject([{ _id: row.id }]);
  // One refused request and one for both resends together. The shared id keeps it a single message
  // on the server as well.
  expect(await getCalls(url, 'POST chat.sendMessage')).toHaveLength(2);
});

test('messages arrive in the order they were written in, and none changes its place', async () => {
  const { url, context, rid, onServer, follow, write } = await start();
  const tmid = await write('几点走');
  await follow();
  // The first request is answered late and the second is refused, so an order that depended on the
  // answers would differ from the order of writing.
  await disturb(
    url,
    { call: 'POST chat.sendMessage', delay: 700 },
    { call: 'POST chat.sendMessage', status: 500 },
  );
  const texts = ['甲', '乙', '丙', '丁'];
  const sending = texts.map((msg) => sendMessage(context, { rid, msg, ...(msg === '丙' && { tmid }) }));
  await until(() => findText(context, rid, '丁'));
  // Collects each distinct order seen. A set with one entry proves that the rows didn't change
  // places even for a moment, which a look at the end couldn't tell.
  const orders = new Set<string>();
  const look = async () => {
    const shown = (await textsOf(context, rid)).filter((text) => texts.includes(text!));
    orders.add(shown.join(''));
  };
  // Subscribed after the fourth text is stored. Earlier, the first few rows alone would have
  // counted as orders of their own.
  const watching = context.database.get('messages').changes.subscribe(look);
  await Promise.all(sending);
  await pause(900);
  await look();
  watching.unsubscribe();
  expect([...orders]).toEqual(['甲乙丙丁']);
  const onServerNow = async () => (await onServer()).map(({ msg }) => msg).slice(-3);
  // The refused second message is missing, and it held back neither the third nor the fourth. The
  // third is a reply in a thread, so replies keep to the same order.
  expect(await onServerNow()).toEqual(['甲', '丙', '丁']);

  // Sent again, it comes last for everyone.
  await resendMessage(context, (await findText(context, rid, '乙'))!);
  expect(await onServerNow()).toEqual(['丙', '丁', '乙']);
  // Resending gives the message a new place on this device too, so that it agrees with what the
  // others see.
  expect((await textsOf(context, rid)).slice(-3)).toEqual(['丙', '丁', '乙']);
});

test('a late failure says nothing of a message that has been delivered back', async () => {
  const { url, context, rid, follow } = await start();
  await follow();
  await disturb(url, { call: 'POST chat.sendMessage', status: 504, delay: 60_000 });
  const sending = sendMessage(context, { rid, msg: '到了吗' });
  await until(() => findText(context, rid, '到了吗'));
  const row = (await findText(context, rid, '到了吗'))!;
  // The first try got through, only its answer is lost.
  await act(url, 'demo', 'POST chat.sendMessage', { message: { _id: row.id, rid, msg: '到了吗' } });
  // The message has come back from the server while its own request is still waiting, so the row
  // is SENT before the failure arrives.
  await until(() => row.status === MessageStatus.SENT);
  await calm(url);
  await sending;
  expect(row.status).toBe(MessageStatus.SENT);
});

test('what an ended run was sending goes on once the server can be reached, unless it is old', async () => {
  const { context, rid } = await start();
  await sendMessage(context, { rid, msg: '断电了' });
  const row = (await findText(context, rid, '断电了'))!;
  // Puts a stored row into the state that a run leaves behind when it ends in the middle of
  // sending. The date tells how long ago that was.
  const abandon = (_updatedAt: Date) =>
    saveBatch(context.database, () => [
      row.prepareUpdate(() => Object.assign(row, { _updatedAt, status: MessageStatus.TEMP })),
    ]);
  await abandon(new Date());
  // As the next run has it.
  const next = { ...context };
  await failUnfinished(next);
  setContext(next);
  // A further start must still find it under way.
  expect(row.status).toBe(MessageStatus.TEMP);
  sendUnfinished(next);
  // sendUnfinished is not awaited: it starts the work, and this waits for what is under way in the
  // room. The message is on the server already, and it ends as SENT here.
  await awaitUnfinished(next, rid);
  expect(row.status).toBe(MessageStatus.SENT);
  // By another page, which is closed while this one stays.
  await abandon(new Date());
  // The same context does it a second time, so rows that turn up later are found as well, not just
  // those from its start.
  sendUnfinished(next);
  await awaitUnfinished(next, rid);
  expect(row.status).toBe(MessageStatus.SENT);

  // An hour is too old to go out unasked. Such a message becomes a failed one, which the user can
  // send again or delete.
  await abandon(new Date(Date.now() - 3_600_000));
  await failUnfinished({ ...context });
  expect(row.status).toBe(MessageStatus.ERROR);
});

test('what was deleted elsewhere before its own device heard of its arrival is not sent again', async () => {
  const { url, context, rid, onServer } = await start();
  await sendMessage(context, { rid, msg: '发错了' });
  const row = (await findText(context, rid, '发错了'))!;
  await saveBatch(context.database, () => [row.prepareUpdate(() => void (row.status = MessageStatus.TEMP))]);
  // Deleted on the server by the same user, while this device still has it as being sent.
  await act(url, 'demo', 'POST chat.delete', { roomId: rid, msgId: row.id });
  // The first request for changes fails once. Not knowing what has changed must not lead to
  // sending; the question has to be asked again first.
  await disturb(url, { call: 'GET chat.syncMessages', status: 500, times: 1 });
  // As the next run has it.
  const next = { ...context };
  await failUnfinished(next);
  setContext(next);
  sendUnfinished(next);
  await until(async () => !(await findText(context, rid, '发错了')));
  expect((await onServer()).map(({ msg }) => msg)).not.toContain('发错了');
  // This one call is the original sending. A second would have brought the deleted message back
  // for everyone.
  expect(await getCalls(url, 'POST chat.sendMessage')).toHaveLength(1);
});

test('a text on a thin line asks for few changes before it goes again, and stays once it has come back', async () => {
  const { url, context, rid } = await start();
  // The real method is taken before the spy replaces it, so that a broken call can still deliver
  // the message.
  const { sendMessage: send } = context.client;
  // Makes one call fail as if the line had been cut; the next goes to the server as usual. before
  // decides whether the message gets through ahead of the cut.
  const breakOff = (before: (message: Parameters<typeof send>[0]) => Promise<unknown>) =>
    jest.spyOn(context.client, 'sendMessage').mockImplementationOnce(async (message) => {
      await before(message);
      throw networkFailure('cut off');
    });

  // The newest message tells the time.
  await sendMessage(context, { rid, msg: '在吗' });
  breakOff(async () => {});
  // The first try reached nobody, yet the result is true: after the cut it was sent once more
  // within the same call.
  expect(await sendMessage(context, { rid, msg: '没到' })).toBe(true);
  const [asked] = await getCalls(url, 'GET chat.syncMessages');
  // Changes are asked for from less than a minute back, measured by the newest message, which
  // keeps the answer small.
  expect(Date.now() - Date.parse(asked!.lastUpdate as string)).toBeLessThan(60_000);

  // The message does arrive this time, and the failure is thrown once the row is known to be SENT.
  // The sender then learns of a cut although nothing is left to do.
  breakOff(async (message) => {
    await send(message);
    await until(async () => (await findText(context, rid, '到了'))?.status === MessageStatus.SENT);
  });
  expect(await sendMessage(context, { rid, msg: '到了' })).toBe(true);
  expect(await getCalls(url, 'GET chat.syncMessages')).toHaveLength(1);
  // One call for the first text, the second try of the next one, and one for the last. The try
  // that was cut off before delivery didn't reach the server.
  expect(await getCalls(url, 'POST chat.sendMessage')).toHaveLength(3);
});

test('what another page is sending is not taken for unfinished', async () => {
  const { url, context, rid } = await start();
  await sendMessage(context, { rid, msg: '分享的' });
  const row = (await findText(context, rid, '分享的'))!;
  const setStatus = (status: MessageStatus) =>
    saveBatch(context.database, () => [row.prepareUpdate(() => void (row.status = status))]);
  await setStatus(MessageStatus.TEMP);
  const states = new Set<unknown>();
  // Records each status on the way, because a short change to ERROR would be gone by the end.
  const stop = row.experimentalSubscribe(() => states.add(row.status));
  // Stands for the other page: it holds the row's id for half a second and then stores the message
  // as sent.
  const sending = runInOnePage(row.id, () => pause(500).then(() => setStatus(MessageStatus.SENT)));
  sendUnfinished({ ...context });
  await sending;
  // Leaves time for a mistaken second sending to begin once the id is free again.
  await pause(500);
  stop();
  expect([row.status, states.has(MessageStatus.ERROR)]).toEqual([MessageStatus.SENT, false]);
  // The single call is the one that made the row in the first place.
  expect(await getCalls(url, 'POST chat.sendMessage')).toHaveLength(1);
});

test('what is sent while the server is being opened waits for nothing of its own', async () => {
  const { url, context, rid } = await start();
  await disturb(url, { call: 'POST chat.sendMessage', delay: 300 });
  const next = { ...context };
  setContext(next);
  const sending = sendMessage(next, { rid, msg: '马上' });
  await until(() => findText(context, rid, '马上'));
  const begin = Date.now();
  await failUnfinished(next);
  expect(await sending).toBe(true);
  // The request is delayed by 300 ms, so both steps normally end soon. If opening the server
  // waited for a message that was begun under the same context, the time would go past this limit.
  expect(Date.now() - begin).toBeLessThan(2500);
});

test('after a cut the room is as the server has it', async () => {
  const { url, context, rid, room, write, change, onServer, follow } = await start();
  const [edited, deleted] = [await write('改我'), await write('删我')];
  await follow();
  // The rows must be known to be here before the cut; otherwise the edit and the deletion below
  // would have nothing to change.
  expect(await textsOf(context, rid)).toEqual(expect.arrayContaining(['改我', '删我']));
  // Counted before the cut, so that a reading which happened earlier isn't taken for the one
  // expected at the end.
  const reads = (await getCalls(url, 'POST subscriptions.read')).length;
  await turn(url, 'down');
  for (const text of ['一', '二', '三']) await write(text);
  await change('update', edited, '改了');
  await change('delete', deleted);
  await turn(url, 'restore');
  // Asks the client to look at its connection now, so the test doesn't depend on when it would try
  // again by itself.
  context.client.checkAndReopen();
  const expected = (await onServer()).map(({ msg }) => msg);
  // Joined texts compare content and order in one step: three messages added, one edited and one
  // gone.
  await until(async () => (await textsOf(context, rid)).join() === expected.join());
  // The server has counted three that the user sees by now.
  const isRead = async () => (await getCalls(url, 'POST subscriptions.read')).length > reads;
  await until(async () => (await isRead()) && !room.unread && !room.alert);
});

test('what was missed is asked for until it comes, and nothing is read before', async () => {
  const { url, context, rid, write, onServer, follow } = await start();
  await follow();
  await pause(1000);
  await turn(url, 'down');
  await write('错过的');
  const isRead = async () => (await getCalls(url, 'POST subscriptions.read')).length > 0;
  // The first request for what was missed fails, so the message written during the cut is not
  // there yet when the connection is back.
  await disturb(url, { call: 'GET chat.syncMessages', status: 500 });
  await turn(url, 'restore');
  context.client.checkAndReopen();
  // Arrives live and would be reason enough to mark the room as read, while an older message is
  // still missing.
  await write('马上听到的');
  await until(() => findText(context, rid, '马上听到的'));
  await until(isRead);
  // Compared as soon as the room has been marked as read, without a further wait: the missed
  // message has to be stored by then, or it would count as seen unseen.
  expect(await textsOf(context, rid)).toEqual((await onServer()).map(({ msg }) => msg));
});

test('what is sent and deleted at once never shows', async () => {
  const { context, write, change, follow } = await start();
  const stop = await follow();
  // Keeps the text of each record at each change of the table. A message that was stored and
  // removed again would leave its trace here, but not in a query at the end.
  const seen: (string | null)[] = [];
  const { database } = context;
  const watching = database.get('messages').changes.subscribe((changes) => {
    seen.push(...changes.map(({ record }) => record.msg));
  });
  const id = await write('发错了');
  await pause(450);
  await change('delete', id);
  // Written after the deletion, it serves as a signal: once it is stored, what came before it has
  // been dealt with.
  await write('这条对');
  await until(() => seen.includes('这条对'));
  await pause(800);
  expect(seen).not.toContain('发错了');
  watching.unsubscribe();
  stop();
});

test('many deletions are stored together, and those told just before the room is left too', async () => {
  const { context, rid, write, change, follow } = await start();
  const ids: string[] = [];
  for (let at = 0; at < 40; at++) ids.push(await write(`旧 ${at}`));
  const stop = await follow();
  const areGone = async (gone: string[]) =>
    (await rowsOf(context, rid)).every(({ id }) => !gone.includes(id));
  // Makes sure that the messages are stored at first, so that their absence later means something.
  expect(await areGone(ids.slice(0, 1))).toBe(false);
  await pause(700);
  const writes = jest.spyOn(context.database, 'write');
  await Promise.all(ids.slice(2).map((id) => change('delete', id)));
  await until(() => areGone(ids.slice(2)));
  // 38 deletions are told at nearly the same time. One write for each would give at least 38, so
  // staying below 15 shows that they are gathered.
  expect(writes.mock.calls.length).toBeLessThan(15);

  // What was told just before the room was left goes too.
  await Promise.all(ids.slice(0, 2).map((id) => change('delete', id)));
  // Enough for the deletions to be told, but they may still be waiting to be stored together.
  // Stopping must not drop those that wait.
  await pause(50);
  stop();
  await until(() => areGone(ids));
});

test('a last message that was deleted before the room was ever opened goes', async () => {
  const { context, rid, write, change, onServer, follow } = await start();
  const id = await write('早就删了');
  // The room isn't followed yet. Its last message is stored because it comes with the list of
  // rooms.
  await until(() => findText(context, rid, '早就删了'));
  await change('delete', id);
  await follow();
  await until(async () => !(await findText(context, rid, '早就删了')));
  expect(await textsOf(context, rid)).toEqual((await onServer()).map(({ msg }) => msg));
});

test('what an app said to this user alone outlives the first look into its room', async () => {
  const { context, rid } = await start();
  const messages = context.database.get('messages');
  // Stores a row that the server knows nothing of, with its id as its text. SENT keeps it from
  // being taken for a message that is still to go out.
  const plant = (id: string, author: string) =>
    prepareCreate(messages, id, (row) => {
      row.subscription.id = rid;
      Object.assign(row, { msg: id, ts: new Date(), status: MessageStatus.SENT, u: { _id: author } });
    });
  // What sets the first row apart is that its author has the same id as the message itself. That
  // is how a message told to one user alone is known; the second counts as deleted because the
  // server doesn't have it.
  await saveBatch(context.database, () => [plant('greeting', 'greeting'), plant('deleted', 'someone')]);
  await loadLatestMessages(context, { rid });
  const texts = await textsOf(context, rid);
  expect([texts.includes('greeting'), texts.includes('deleted')]).toEqual([true, false]);
});

test('a reply that fails stays in its thread, also when the thread is not stored', async () => {
  const { url, context, rid, write, onServer } = await start();
  const tmid = await write('谁来？');
  await pause(700);
  const head = await findText(context, rid, '谁来？');
  // The head may have been stored with the list of rooms. It is removed so that the reply has to
  // manage without it.
  if (head) await context.database.write(() => head.destroyPermanently());
  // In this table rid holds the id of the thread's head; the room is in subscription_id. A query
  // by the room's id here would find nothing.
  const replies = () => context.database.get('thread_messages').query(Q.where('rid', tmid)).fetch();

  await disturb(url, { call: 'POST chat.sendMessage', status: 500 });
  await sendMessage(context, { rid, msg: '我', tmid, tshow: true });
  const [reply] = await replies();
  expect(reply).toMatchObject({ msg: '我', status: MessageStatus.ERROR });
  await resendMessage(context, reply!);
  // Resending keeps the thread and the wish to show the reply in the room. Without them it would
  // arrive as an ordinary message.
  expect((await onServer()).at(-1)).toMatchObject({ _id: reply!.id, tmid, tshow: true });
  await write('我也来', { tmid });
  await loadThreadMessages(context, { tmid, rid });
  // Both replies carry the room in their subscription, the one written here and the one loaded
  // with the thread.
  expect((await replies()).map(({ msg, subscription }) => [msg, subscription.id])).toEqual([
    ['我', rid],
    ['我也来', rid],
  ]);
});

test('a reply counts in its thread until it is given up', async () => {
  const { url, context, rid, write, follow } = await start();
  await write('有问题吗');
  await follow();
  const head = (await findText(context, rid, '有问题吗'))!;
  await disturb(url, { call: 'POST chat.sendMessage', status: 500, times: 2 });
  await sendMessage(context, { rid, msg: '有', tmid: head.id });
  await sendMessage(context, { rid, msg: '没有', tmid: head.id });
  // Both sendings have failed, yet both count: a failed reply is still shown in the thread and can
  // still be sent.
  expect(head.tcount).toBe(2);
  await deleteLocalMessage(context, (await findText(context, rid, '有'))!);
  expect(head.tcount).toBe(1);
  await deleteLocalMessage(context, (await findText(context, rid, '没有'))!);
  const replies = context.database.get('thread_messages').query(Q.where('rid', head.id));
  expect(await replies.fetchCount()).toBe(0);
  // With the last reply gone, the count and the date of the last reply are cleared to null and not
  // set to 0, so the head is an ordinary message again.
  expect([head.tcount, head.tlm]).toEqual([null, null]);
  expect(await context.database.get('threads').query(Q.where('id', head.id)).fetchCount()).toBe(0);
});

test('a reply of others tells its thread', async () => {
  const { context, rid, write, follow } = await start();
  const tmid = await write('周五聚餐？');
  await follow();
  await write('我来', { tmid });
  await until(() => findText(context, rid, '我来'));
  // The text of the head is added to the reply on this device, so that the row can name its thread
  // by itself.
  expect(await findText(context, rid, '我来')).toMatchObject({ tmid, tmsg: '周五聚餐？' });
});

test('the text that a thread is called by goes from its replies when it is changed or deleted', async () => {
  const { url, context, rid, write, change, follow } = await start();
  const tmid = await write('密码是 1234');
  await follow();
  await write('收到', { tmid });
  await until(() => findText(context, rid, '收到'));
  const reply = (await findText(context, rid, '收到'))!;
  await change('update', tmid, '密码不在这里');
  // The same record is watched throughout: a change to the head is written into the replies that
  // are already stored.
  await until(() => reply.tmsg === '密码不在这里');
  await change('delete', tmid);
  await until(() => toldTitle(reply) === '消息已移除');
  // Nor does it come back with the reply, and what is stored of the thread can still be read.
  await act(url, 'second', 'POST chat.react', { messageId: reply.id, emoji: 'ok', shouldReact: true });
  // The reaction makes the server send the reply again. Waiting for it to show ensures that the
  // title is checked after that update.
  await until(() => reply.reactions?.length);
  expect(toldTitle(reply)).toBe('消息已移除');
  await loadThreadMessages(context, { tmid, rid });
  expect(await context.database.get('thread_messages').query(Q.where('rid', tmid)).fetchCount()).toBe(1);
  // The title came from what is stored here. Asking the server for the head is not needed, and
  // after the deletion it could give no text.
  expect(await getCalls(url, 'GET chat.getMessage')).toEqual([]);
});

test('news of another open room leaves this one unread', async () => {
  const { url, context, rid, write, follow } = await start();
  await follow();
  const [other] = await context.database.get('subscriptions').query(Q.where('name', 'mist-launch')).fetch();
  // Followed without being put in front, so two rooms are being listened to while the user looks
  // at one.
  const { stop } = followRoom(context, other!.id);
  stops.push(stop);
  await write('看这里');
  await until(async () => (await getCalls(url, 'POST subscriptions.read')).length);
  await pause(500);
  // One call, for the room in front. The second follower heard nothing of its own and must not
  // react to news of the first.
  expect(await getCalls(url, 'POST subscriptions.read')).toEqual([{ rid }]);
});

test('a room that is open is read, and tells who types', async () => {
  const { url, rid, room, write, follow } = await start();
  await follow();
  const typing = () => store.getState().usersTyping;
  const type = (isTyping: boolean) =>
    act(url, 'second', 'method stream-notify-room', [`${rid}/typing`, 'second', isTyping]);
  await type(true);
  await until(() => typing().includes('second'));
  await type(false);
  await until(() => !typing().length);

  store.dispatch(userTyping(rid));
  await until(async () => (await getCalls(url, 'method stream-notify-room')).length);
  await type(true);
  await until(() => typing().length);
  // The user has been typing as well, but the list names just the other person.
  expect(typing()).toEqual(['second']);

  await write('看到了吗');
  await until(async () => (await getCalls(url, 'POST subscriptions.read')).length);
  await until(() => room.unread === 0 && !room.alert);
  await turn(url, 'down');
  // Once the connection is lost, no one can report having stopped, so the names are cleared
  // instead of staying for good.
  await until(() => !typing().length);
});

test('what comes while the user is elsewhere stays unread until they are back', async () => {
  const { url, rid, write, follow } = await start();
  await follow();
  const reads = async () => (await getCalls(url, 'POST subscriptions.read')).length;
  // The action types of the app's state are dispatched by name alone, as a bare object, hence the
  // cast.
  const moveApp = (type: string) => store.dispatch({ type } as Parameters<typeof store.dispatch>[0]);
  moveApp(APP_STATE.BACKGROUND);
  await write('人呢');
  await pause(2000);
  expect(await reads()).toBe(0);
  // Nor does a thread that is opened over the room show it.
  store.dispatch(setRoomInFront({ rid, tmid: 'thread' }));
  // The app is in front again, but a thread covers the room, so both conditions have to hold
  // before anything is marked as read.
  moveApp(APP_STATE.FOREGROUND);
  await pause(500);
  expect(await reads()).toBe(0);
  store.dispatch(setRoomInFront({ rid }));
  await until(reads);
});

test('a room that could not be marked as read is so later, once, unless more has come or another person', async () => {
  const { url, context, rid, room, write } = await start();
  // Shortened to 2 seconds. The waits of 2500 ms below lie just beyond it, so a second try would
  // have happened by then.
  const retryAfter = jest.replaceProperty(TIMINGS, 'retryAfter', 2000);
  const calls = () => getCalls(url, 'POST subscriptions.read');
  // Waits until the room knows of the message, then lets two readings at once be refused. Each
  // makes a call of its own, so one use of this adds two to the count.
  const fail = async (msg: string, refusal: object = { status: 429, body: { success: false } }) => {
    const id = await write(msg);
    await until(() => room.lastMessage?._id === id && room.unread);
    await disturb(url, { call: 'POST subscriptions.read', ...refusal, times: 2 });
    await Promise.all([readMessages(context, rid), readMessages(context, rid)]);
    expect(room.unread).toBeGreaterThan(0);
  };
  await fail('看到了吗', { body: { success: false, error: 'error-too-many-requests' } });
  await until(() => !room.unread);
  // Two refused calls and one later try: the two failures lead to a single repetition, not to one
  // each.
  expect(await calls()).toHaveLength(3);

  await fail('还有');
  const id = await write('没人看到');
  await until(() => room.lastMessage?._id === id);
  await pause(2500);
  expect(room.unread).toBeGreaterThan(0);
  // 3 + 2 = 5, so no further try was made. A message has come since that the user may not have
  // seen, and a repetition would mark it as read too.
  expect(await calls()).toHaveLength(5);

  await fail('给你的');
  const { id: reader } = store.getState().login.user;
  store.dispatch(setUser({ id: 'another' }));
  await pause(2500);
  // 5 + 2 = 7: the later try is dropped once another user is logged in, since it would be made in
  // the wrong name.
  expect(await calls()).toHaveLength(7);
  store.dispatch(setUser({ id: reader }));
  retryAfter.restore();
});

test('a late answer to a reading hides nothing that has come since', async () => {
  const { url, context, rid, room, write } = await start();
  await write('看到了');
  await until(() => room.unread);
  // Done at once, and answered late.
  await disturb(url, { call: 'POST subscriptions.read', body: { success: true }, delay: 60_000 });
  const reading = readMessages(context, rid);
  await until(async () => (await getCalls(url, 'POST subscriptions.read')).length);
  // Does on the server what the held request stands for, so the room becomes read while the app
  // still waits for its answer.
  await act(url, 'demo', 'POST subscriptions.read', { rid });
  await until(() => !room.unread);
  await write('还没看到');
  await until(() => room.unread === 1);
  // Lets the late answer through, now that one new message is unread. Setting the count to zero on
  // its arrival would hide that message.
  await calm(url);
  await reading;
  expect(room.unread).toBe(1);
});

test('a room that the user has left shows its messages when it is looked at again', async () => {
  const { url, context } = await start();
  const [room] = await context.database.get('subscriptions').query(Q.where('t', 'c')).fetch();
  const rid = room!.id;
  await loadLatestMessages(context, { rid });
  const texts = await textsOf(context, rid);
  expect(texts.length).toBeGreaterThan(3);
  await act(url, 'demo', 'POST channels.leave', { roomId: rid });
  // Leaving removes the room's messages from the device, so what is shown afterwards has to be
  // loaded again.
  await until(async () => !(await rowsOf(context, rid)).length);
  // The type is passed along this time, unlike in the first load, because the room has been left.
  await loadLatestMessages(context, { rid, t: 'c' });
  // The earlier texts have to be among the rows, but further ones are allowed, such as a notice
  // that someone has left.
  expect(await textsOf(context, rid)).toEqual(expect.arrayContaining(texts));
});
