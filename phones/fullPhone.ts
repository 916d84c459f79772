import type { Platform } from './build';
import { User } from './user';

/** Whoever has no room left still reads what is stored. */
export async function fillPhone(platform: Platform, server: string) {
  const user = new User({ platform, server });
  const text = '这边展会反响很好，有两家经销商想要样机，能寄四台过来吗？';
  await user.logIn();
  await user.press('欧阳明月');
  await user.see(text);

  user.phone.storage.isFull = true;
  user.restart();
  user.phone.loseNetwork();
  await user.press('欧阳明月');
  await user.see(text);
  user.phone.close();
}
