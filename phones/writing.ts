import { setTimeout as wait } from 'node:timers/promises';

import type { Platform } from './build';
import type { View } from './device/screen';
import { User } from './user';

/** Longer than a native view takes to draw what the app hands over. */
const DRAWN = 100;

const isWithin = (view: View | null, testID: string): boolean =>
  !!view && (view.props.testID === testID || isWithin(view.parent, testID));

/** Whoever has to type a code finds the keyboard up. */
async function enterCode(platform: Platform, server: string) {
  const user = new User({ platform, server });
  await user.press('同意并继续');
  await user.enter('secure');
  const field = await user.see('two-factor-input');
  await user.waitFor('the keyboard', () => user.phone.screen.hasKeyboard(field));
  await user.type('two-factor-input', '654321');
  await user.press('two-factor-send');
  await user.see('room-list-view');
  user.phone.close();
}

/** A text field holds its text itself, and the app's orders come to it late: nothing may vanish or come back. */
export async function write(platform: Platform, server: string) {
  await enterCode(platform, server);
  const user = new User({ platform, server });
  const { screen } = user.phone;
  const getField = () => screen.find('messagebox-input')!;
  const stands = async (text: string) => {
    await wait(DRAWN);
    await user.waitFor(`"${text}" in the field`, () => screen.read(getField()) === text);
  };

  await user.logIn();
  await user.press('罗毅');
  await user.see('messagebox-input');

  screen.add(getField(), 'Hi @');
  await user.press('mention-item-luoyi');
  await stands('Hi @luoyi ');
  screen.add(getField(), 'on ');
  await stands('Hi @luoyi on ');

  user.phone.setDark(true);
  await stands('Hi @luoyi on ');
  screen.add(getField(), 'your ');
  user.phone.leave();
  await wait(DRAWN);
  screen.resizeText();
  user.phone.comeBack();
  await stands('Hi @luoyi on your ');
  screen.add(getField(), platform);
  await user.press('messagebox-send-message');
  await user.see(`Hi @luoyi on your ${platform}`);
  await stands('');

  // A key between the press and the emptying of the field, before or after the app has drawn that.
  for (const pause of [0, 2]) {
    screen.add(getField(), 'One');
    const button = await user.see('messagebox-send-message');
    void screen.press(button);
    if (pause) await wait(pause);
    screen.add(getField(), 'T');
    await stands('T');
    screen.add(getField(), `wo ${pause}`);
    await user.press('messagebox-send-message');
    await user.see(`Two ${pause}`);
    await stands('');
  }

  // iOS moves it away by itself, where the list is so drawn.
  if (platform === 'android') {
    const list = screen
      .views()
      .find(({ name, parent }) => /Scroll/.test(name) && isWithin(parent, 'room-view-messages'))!;
    const size = { width: 390, height: 600 };
    screen.event(list, 'topScrollBeginDrag', {
      contentOffset: { x: 0, y: 0 },
      contentSize: size,
      layoutMeasurement: size,
    });
    await user.waitFor('the messages without the keyboard', () => !screen.hasKeyboard(getField()));
  }
  user.phone.close();
}
