import { setTimeout as wait } from 'node:timers/promises';

import type { Platform } from './build';
import { User } from './user';

export const PASSCODE = '135790';

export async function typePasscode(user: User, passcode: string) {
  await user.see('0/6');
  for (const digit of passcode) await user.press(digit);
}

/** Types so that each thumb lands before the other one has gone. */
export async function typeWithThumbs(user: User, passcode: string) {
  await user.see('0/6');
  const { screen, platform } = user.phone;
  const keys = await Promise.all([...passcode].map((digit) => user.see(`passcode-key-${digit}`)));
  const touches = keys.map((key, index) => {
    const place = (Number(passcode[index]) || 11) - 1;
    const pageX = ((place % 3) + 0.5) * 102;
    const pageY = (Math.floor(place / 3) + 0.5) * key.parent!.props.height;
    // Android tells of all of them to whatever the first one is on.
    const view = platform === 'android' ? keys[0]! : key;
    return {
      view,
      touch: { identifier: index % 2, target: view.tag, timestamp: performance.now(), pageX, pageY },
    };
  });
  const tell = (type: string, index: number, ...left: number[]) => {
    const { view, touch } = touches[index]!;
    const held = left.map((each) => touches[each]!.touch);
    screen.event(view, type, { ...touch, changedTouches: [touch], touches: held });
  };
  tell('topTouchStart', 0, 0);
  for (let index = 1; index < touches.length; index++) {
    tell('topTouchStart', index, index - 1, index);
    tell('topTouchEnd', index - 1, index);
  }
  await wait(400);
  await user.see('screen-lock');
  tell('topTouchEnd', touches.length - 1);
}

export async function openLockSettings(user: User) {
  await user.press('我的');
  await user.press('设置');
  await user.press('settings-view-security-privacy');
  await user.press('security-privacy-view-screen-lock');
}

/** Has the screen lock open with a passcode, and by the user's finger if the phone recognises it. */
export async function lockChats(user: User, whileAsked = async () => {}) {
  await openLockSettings(user);
  user.phone.screen.event(await user.see('以通关密码解锁'), 'topChange', { value: true });
  await user.see('请输入新密码');
  await whileAsked();
  for (const title of ['请输入新密码', '重复您的新密码']) {
    await user.see(title);
    await typePasscode(user, PASSCODE);
  }
}

/** Sets the clock on, so that the chats lock. */
export const passHours = (user: User, hours: number) =>
  user.phone.inside(`globalThis.now ??= Date.now; Date.now = () => now() + ${hours} * 3_600_000`);

/** Whoever goes on to another app while this one starts is asked for their finger at the return. */
export async function recognise(platform: Platform, server: string) {
  const user = new User({ platform, server });
  await user.logIn();
  await lockChats(user);
  await user.see('修改通关密码');

  user.restart();
  passHours(user, 1);
  user.phone.leave();
  await user.see('screen-lock');
  await wait(500);
  user.phone.comeBack();
  await user.waitFor('the end of the lock', () => !user.phone.screen.find('screen-lock'));
  user.phone.close();
}
