/*
 * Takes a user through login, sending, links, notifications and a change of colours, and has the
 * system draw the app anew in between, once for each order in ORDERS. Every order gets a new user
 * and phone, one after the other. After a redraw the user has to be at the list with no room open,
 * and whatever they do next must work as before.
 */
import assert from 'node:assert/strict';

import type { Platform } from './build';
import { type Order, ORDERS } from './device/phone';
import { notify } from './notify';
import { User } from './user';

/** Whatever the system draws anew, nobody notices more of it than that they are back at the list. */
export async function drawAnew(platform: Platform, server: string) {
  for (const order of ORDERS) await walkAnew(platform, server, order);
}

async function walkAnew(platform: Platform, server: string, order: Order) {
  const user = new User({ platform, server });
  const { phone } = user;
  const { host } = new URL(server);
  const link = `zentrel://room?host=${host}&path=direct/agent`;
  const beAtList = async () => {
    await user.waitFor('the end of the launch picture', () => !phone.isCovered);
    await user.see('room-list-view');
    await user.waitFor('the list alone', () => !phone.screen.find('messagebox-input'));
  };
  const goBack = async () => {
    await user.see('messagebox-input');
    await user.press('header-back');
    await beAtList();
  };
  const count = (call: string) => phone.requests.filter((each) => each.includes(call)).length;
  const send = async (call: string, act: () => Promise<void>) => {
    // Counted before the act, so that an earlier call of the same name can't pass for this one.
    const before = count(call);
    await act();
    await user.waitFor(call, () => count(call) > before);
  };

  // At the form too.
  await user.press('同意并继续');
  await user.press('Halvora号登录');
  await user.see('login-view-email');
  await phone.drawAnew(order);
  // The redraw has closed the form, so the user opens it again before typing.
  await user.press('Halvora号登录');
  await user.type('login-view-email', 'demo');
  await user.type('login-view-password', 'halvora-demo');
  await user.press('登录');
  await user.press('方海');
  await user.see('messagebox-input');

  await phone.drawAnew(order);
  await beAtList();
  await user.press('方海');
  await send('chat.sendMessage', async () => {
    await user.type('messagebox-input', `Anew on ${platform}, ${order}`);
    await user.press('messagebox-send-message');
  });
  await send('rooms.upload', async () => {
    await user.press('messagebox-actions');
    await user.press('messagebox-attach-library');
    await user.see('share-view');
    await user.press('发送');
  });
  await goBack();
  phone.openLink(link);
  await goBack();
  phone.openNotification(notify(platform, host, 'fanghai'));
  await goBack();

  // The colours are compared with each other, so the test needs no fixed value of either look.
  const findColour = () => phone.screen.find('room-list-view')!.props.backgroundColor;
  const light = findColour();
  phone.setDark(true);
  await user.waitFor('the dark look', () => findColour() !== light);

  // A link that comes with the redraw opens its room. The next redraw has none and must end at the
  // list, which shows that the old link isn't followed again.
  await phone.drawAnew(order, link);
  await goBack();
  await phone.drawAnew(order);
  await beAtList();
  phone.setDark(false);
  await user.waitFor('the light look', () => findColour() === light);
  assert.equal(phone.screen.find('messagebox-input'), undefined);
  phone.close();
}
