/** @jest-environment node */
import { act, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { loadLatestMessages } from './history';
import { toggleReaction } from './toggleReaction';

test('a reaction shows before the server answers, and goes when it is refused', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  const { room } = (await act(url, 'second', 'POST im.create', { username: 'demo' })) as {
    room: { _id: string };
  };
  const write = (msg: string) =>
    act(url, 'second', 'POST chat.sendMessage', { message: { rid: room._id, msg } });
  const { message } = (await write('走吗')) as { message: { _id: string } };
  // The last message of a room is also stored with the room, at any time.
  await write('下雨了');
  const react = (as: string, emoji: string) =>
    act(url, as, 'POST chat.react', { messageId: message._id, emoji });
  await react('second', ':clap:');
  await loadLatestMessages(context, { rid: room._id });
  const row = await context.database.get('messages').find(message._id);
  const reactions = () => row.reactions?.map(({ emoji, usernames }) => [emoji, ...usernames]);

  await disturb(url, { call: 'POST chat.react', delay: 300, times: 1 });
  const sent = toggleReaction(context, ':clap:', message._id);
  // The emoji and two names make three, so this waits for the user's own name to join. The answer
  // is held back for 300 ms, and sent is not awaited until the row has been checked.
  await until(() => reactions()?.[0]?.length === 3);
  expect(reactions()).toEqual([[':clap:', 'second', 'demo']]);
  await sent;
  expect(await getCalls(url, 'POST chat.react')).toContainEqual({
    emoji: ':clap:',
    messageId: message._id,
  });

  // Two refusals for the two ways back. :heart: is added, then loses its only name and goes
  // altogether. :clap: loses demo, then gets it again at the end, which gives second, demo as
  // before. Storing the earlier state needs no answer from the server.
  await disturb(url, { call: 'POST chat.react', status: 400, body: { success: false }, times: 2 });
  await expect(toggleReaction(context, ':heart:', message._id)).rejects.toBeDefined();
  await expect(toggleReaction(context, ':clap:', message._id)).rejects.toBeDefined();
  expect(reactions()).toEqual([[':clap:', 'second', 'demo']]);
});
