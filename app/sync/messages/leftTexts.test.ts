/** @jest-environment node */
import {
  act,
  calm,
  disturb,
  getCalls,
  logIn,
  logOutEverywhere,
  openTestServer,
  turn,
  until,
} from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { MessageStatus } from '@/lib/messageStatus';
import { networkFailure } from '@/platform/failure';
import { store } from '@/store';
import { logout } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';
import { shareSelectServer } from '@/store/actions/share';

import { getContext } from '../context';
import { readUserId } from '../session/storedSession';
import { sendMessage } from './sendMessage';

// What becomes of a text when its line breaks, or its author goes on to another workspace.

const SEND = 'POST chat.sendMessage';

/**
 * Picks out the texts these tests write, with one character between 第 and 句; a null `msg` counts
 * as no match.
 */
const isOwn = ({ msg }: { msg: string | null }) => /^第.句$/.test(msg ?? '');

/**
 * Resolves once the context is that of the server, which may be before its login has ended.
 */
async function open(url: string) {
  store.dispatch(selectServerRequest(url));
  await until(() => getContext()?.server === url);
  return getContext()!;
}

/**
 * `textsOn` asks for the room anew each time, so the same pair of users must get the same room
 * back.
 */
const findRoom = async (url: string) => {
  const { room } = await act<{ room: { _id: string } }>(url, 'demo', 'POST im.create', {
    username: 'second',
  });
  return room._id;
};

/**
 * What the server itself holds, asked for past the app. The history comes newest first, hence the
 * reversal into the order of arrival.
 */
const textsOn = async (url: string) => {
  const params = { roomId: await findRoom(url), count: 100 };
  const { messages } = await act<{ messages: { msg: string }[] }>(url, 'demo', 'GET im.history', params);
  return messages
    .filter(isOwn)
    .map(({ msg }) => msg)
    .reverse();
};

/**
 * Reads the database of the workspace open at that moment, so a test has to be back on a server
 * before it asks for statuses there.
 */
const statusesHere = async () => {
  const rows = await getContext()!.database.get('messages').query(Q.sortBy('ts', Q.asc)).fetch();
  return rows.filter(isOwn).map(({ status }) => status);
};

afterEach(logOutEverywhere);

test('texts whose line breaks go out by themselves in their order, save for what was deleted meanwhile', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  const rid = await findRoom(url);
  const { client } = context;
  // Kept from before the spy, so that the first text still reaches the server.
  const { sendMessage: send } = client;
  // A gateway may date the server's answers.
  jest.spyOn(client, 'serverTime').mockImplementation(() => Date.now() + 120_000);
  // It arrives, and its answer is lost.
  jest.spyOn(client, 'sendMessage').mockImplementationOnce(async (message) => {
    await send(message);
    // Deleted while the server still answers. Were the text simply sent again after the return,
    // 第一句 would turn up in the history once more.
    await act(url, 'demo', 'POST chat.delete', { roomId: rid, msgId: message._id });
    await turn(url, 'down');
    throw networkFailure('cut off');
  });
  const written = ['第一句', '第二句', '第三句', '第四句'].map((msg) => sendMessage(context, { rid, msg }));
  await until(() => !store.getState().meteor.connected);
  // Leaves time for a text to be given up too early: all four must still be waiting, not failed,
  // while the server is away.
  await new Promise((resolve) => setTimeout(resolve, 1500));
  expect(await statusesHere()).toEqual(Array(4).fill(MessageStatus.TEMP));
  await turn(url, 'restore');
  expect(await Promise.all(written)).toEqual([true, true, true, true]);
  // The deleted text answers true like the others, yet it is neither sent again nor left in the
  // database, so three rows remain of four.
  expect(await textsOn(url)).toEqual(['第二句', '第三句', '第四句']);
  expect(await statusesHere()).toEqual(Array(3).fill(MessageStatus.SENT));
});

test('texts beyond a server’s limit wait and arrive in their order, also behind whoever goes on', async () => {
  const [url, other] = [await openTestServer(), await openTestServer()];
  // The last login decides which workspace is open, so `other` goes first and the texts are
  // written on `url`.
  await logIn(other);
  const context = await logIn(url);
  const rid = await findRoom(url);
  const error = 'Please slow down. [error-too-many-requests]';
  // A limit is told in two ways: by status 429, or by a 400 that names it in its error text alone.
  // Neither may count as a final refusal.
  await disturb(
    url,
    { call: SEND, status: 429, body: { success: false } },
    { call: SEND, status: 400, body: { success: false, error } },
  );
  const written = ['第一句', '第二句', '第三句'].map((msg) => sendMessage(context, { rid, msg }));
  // One send has to have reached the server before the switch, or nothing would be on its way when
  // the user leaves.
  await until(async () => (await getCalls(url, SEND)).length);
  await open(other);
  expect(await Promise.all(written)).toEqual([true, true, true]);
  expect(await textsOn(url)).toEqual(['第一句', '第二句', '第三句']);
  // None of them can have been deleted.
  expect(await getCalls(url, 'GET chat.syncMessages')).toEqual([]);
});

test('the share window is told at once that nobody answers', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  const rid = await findRoom(url);
  store.dispatch(shareSelectServer({ server: url }));
  await turn(url, 'down');
  // With a share server set, the promise must settle while the server is still down, where
  // otherwise a text would wait for the line.
  expect(await sendMessage(context, { rid, msg: '第一句' })).toBe(false);
  expect(await statusesHere()).toEqual([MessageStatus.ERROR]);
  expect(await getCalls(url, SEND)).toHaveLength(0);
  // The tests of this file use one store, so the share server is taken out of it again.
  store.dispatch(shareSelectServer({}));
  await turn(url, 'restore');
});

test('a text written in each workspace while it still connects arrives there after the return', async () => {
  const urls = [await openTestServer(), await openTestServer()];
  for (const url of urls) await logIn(url);
  // Holds up the first workspace's login for two seconds, so that its text is written and the
  // workspace left before the login ends.
  await disturb(urls[0]!, { call: 'POST login', delay: 2000 });
  for (const url of urls) {
    // Looked up before the switch, so that no request delays the writing once the context is
    // there.
    const rid = await findRoom(url);
    const context = await open(url);
    // Not awaited, since the loop has to move on to the next workspace while this text still
    // waits.
    void sendMessage(context, { rid, msg: '第一句' });
  }
  for (const url of urls) {
    await open(url);
    await until(async () => (await textsOn(url)).length);
    // Matches exactly one row with status SENT; a second row would add a comma to the joined text.
    await until(async () => (await statusesHere()).join() === `${MessageStatus.SENT}`);
  }
  for (const url of urls) expect(await textsOn(url)).toEqual(['第一句']);
});

test('texts on their way arrive in their order behind whoever goes on, and what is written at the return comes after', async () => {
  const [url, other] = [await openTestServer(), await openTestServer()];
  await logIn(other);
  const context = await logIn(url);
  const rid = await findRoom(url);
  // One second on the first send leaves room to go away and come back while it is still
  // unanswered.
  await disturb(url, { call: SEND, delay: 1000 });
  const written = ['第一句', '第二句', '第三句'].map((msg) => sendMessage(context, { rid, msg }));
  await until(async () => (await getCalls(url, SEND)).length);
  await open(other);
  const back = await open(url);
  // Handed in with the context of the return, so it comes fourth only if both contexts share one
  // line for the room.
  written.push(sendMessage(back, { rid, msg: '第四句' }));
  expect(await Promise.all(written)).toEqual([true, true, true, true]);
  expect(await textsOn(url)).toEqual(['第一句', '第二句', '第三句', '第四句']);
  expect(await statusesHere()).toEqual(Array(4).fill(MessageStatus.SENT));
});

test('a logout calls off also what was left on its way before', async () => {
  const [url, other] = [await openTestServer(), await openTestServer()];
  await logIn(other);
  const context = await logIn(url);
  const rid = await findRoom(url);
  // The first text hangs and the second waits behind it while the user leaves, returns and logs
  // out.
  await disturb(url, { call: SEND, delay: 60_000 });
  const written = ['第一句', '第二句'].map((msg) => sendMessage(context, { rid, msg }));
  await until(async () => (await getCalls(url, SEND)).length);
  await open(other);
  await open(url);
  store.dispatch(logout());
  await until(async () => !(await readUserId(url)));
  // The delay ends only after the stored user is gone; sooner, the second text could still go out
  // before the logout.
  await calm(url);
  await Promise.all(written);
  // The one call is that of the first text, made before the logout; the second must not follow it.
  expect(await getCalls(url, SEND)).toHaveLength(1);
});
