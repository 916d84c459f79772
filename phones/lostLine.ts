/*
 * Cuts a phone's connection while its user is in a room, has the other side write through the
 * server's control address, and lets the user write too. When the network is back, both directions
 * must catch up by themselves, in the right order. The server is its own, since messages are
 * written on it in another user's name.
 */
import assert from 'node:assert/strict';

import { startServer } from '../server';
import type { Platform } from './build';
import { User } from './user';

/** Once the line is back, what was missed comes, and what was written meanwhile arrives before the next text. */
export async function loseLine(platform: Platform) {
  const { url, stop } = await startServer({ control: true });
  const user = new User({ platform, server: url });
  const { phone } = user;
  const act = async (call: string, params: object) => {
    const body = JSON.stringify({ as: 'fanghai', call, params });
    const headers = { 'Content-Type': 'application/json' };
    return (await fetch(`${url}/_control/act`, { method: 'POST', headers, body })).json();
  };
  await user.logIn();
  await user.press('方海');
  await user.see('messagebox-input');

  phone.loseNetwork();
  const { room } = await act('POST im.create', { username: 'demo' });
  await act('POST chat.sendMessage', { message: { rid: room.rid, msg: 'Missed' } });
  await user.type('messagebox-input', 'Locked');
  await user.press('messagebox-send-message');
  // The network returns while the app is away, so it is the return to the app that has to set
  // things going.
  phone.leave();
  phone.findNetwork();
  phone.comeBack();
  await user.see('Missed');
  await user.type('messagebox-input', 'Back');
  await user.press('messagebox-send-message');
  const countSent = () => phone.requests.filter((each) => each.includes('chat.sendMessage')).length;
  await user.waitFor('both texts at the server', () => countSent() === 2);
  // A sent request isn't yet an accepted message, so the pending marks must go before the history
  // is read.
  await user.waitFor('their arrival', () => !phone.screen.find('message-pending'));
  const { messages } = await act('GET im.history', { roomId: room.rid, count: 2 });
  // The history gives the newest first: Back was written last, and Locked must have arrived before
  // it.
  assert.deepEqual(
    messages.map(({ msg }: { msg: string }) => msg),
    ['Back', 'Locked'],
  );
  // It asks only once the dead connections are closed.
  assert.ok(!phone.stuckCalls.some((each) => each.includes('subscriptions.get')));
  phone.close();
  await stop();
}
