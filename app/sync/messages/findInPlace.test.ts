/** @jest-environment node */
import { act, getCalls, logIn, openTestServer, turn, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { store } from '@/store';

import { findInPlace } from './findInPlace';
import { loadLatestMessages } from './history';
import { getMessageById, getThreadMessageById } from './lookups';
import { storeMessages } from './storeMessages';
import { listThreads } from './threads';
import type { MessagePayload } from './types';

type Message = MessagePayload;

/**
 * Waits until the room is stored and the list of rooms has come to rest. The history is then asked
 * of the server directly, newest first, and turned round, so that neighbours in `all` are
 * neighbours in time.
 */
async function start(name: string, call: string) {
  const url = await openTestServer();
  const context = await logIn(url);
  const findRoom = async () =>
    (await context.database.get('subscriptions').query(Q.where('name', name)).fetch())[0];
  await until(async () => (await findRoom()) && !store.getState().rooms.isFetching);
  const rid = (await findRoom())!.id;
  const reply = await act<{ messages: Message[] }>(url, 'demo', call, { roomId: rid, count: 1000 });
  return { url, context, rid, all: reply.messages.reverse().map(({ _id }) => _id) };
}

test('a message that was stored alone gets its neighbours, without a connection as soon as there is one', async () => {
  const { url, context, rid, all } = await start('mist-launch', 'GET groups.history');
  // The first load brings a page of 50, so the 60th from the end lies ten places beyond it, and
  // the sixth from the start further back still.
  const [early, late] = [all[5]!, all.at(-60)!];
  await loadLatestMessages(context, { rid });
  // A reaction changes an old message, so the next load, which asks only for changes, brings it
  // without those around it.
  for (const messageId of [early, late])
    await act(url, 'second', 'POST chat.react', { messageId, emoji: ':heart:', shouldReact: true });
  await loadLatestMessages(context, { rid });
  const hasNeighbours = async (id: string) => {
    const at = all.indexOf(id);
    return !!(await getMessageById(context, all[at - 1]!)) && !!(await getMessageById(context, all[at + 1]!));
  };

  expect(await hasNeighbours(late)).toBe(false);
  expect((await findInPlace(context, late, { rid }))?.id).toBe(late);
  expect(await hasNeighbours(late)).toBe(true);
  // What stands among its neighbours is asked for no more.
  await findInPlace(context, late, { rid });
  expect(await getCalls(url, 'method loadSurroundingMessages')).toHaveLength(1);

  await turn(url, 'down');
  // The search reads from the store how long to wait: up to 2000 ms while connected or connecting,
  // otherwise not at all.
  await until(() => !store.getState().meteor.connected);
  expect((await findInPlace(context, early, { rid }))?.id).toBe(early);
  expect(await hasNeighbours(early)).toBe(false);
  await turn(url, 'restore');
  // Nothing is searched again here: the load begun by the last search was still waiting for a
  // login.
  await until(() => hasNeighbours(early));
});

test('the first message of a thread is found where the room holds only its threads, and a reply brings the others', async () => {
  const { url, context, rid, all } = await start('lamp-questions', 'GET channels.history');
  const tmid = all[0]!;
  const replies: Message[] = [];
  for (const msg of ['一', '二', '三']) {
    const sent = { message: { rid, tmid, msg } };
    replies.push((await act<{ message: Message }>(url, 'second', 'POST chat.sendMessage', sent)).message);
  }
  await listThreads(context, rid)(0, 50);
  // The head is stored among the threads alone, so the search must fall back on that table.
  expect(await getMessageById(context, tmid)).toBeNull();
  expect((await findInPlace(context, tmid, { rid, tmid }))?.id).toBe(tmid);

  const [first, second] = replies.map(({ _id }) => _id);
  // With one reply stored of three, the count falls short of the head's `tcount`, and the whole
  // thread is loaded.
  await storeMessages(context, rid, { update: [replies[1]!], only: 'replies' });
  expect((await findInPlace(context, second!, { rid, tmid }))?.id).toBe(second);
  expect(await getThreadMessageById(context, first)).not.toBeNull();
});
