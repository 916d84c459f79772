import type { Platform } from './build';
import { User } from './user';

/** Whoever has no room left still reads what is stored. */
export async function fillPhone(platform: Platform, server: string) {
  const user = new User({ platform, server });
  const text = '下周一去仓库之前，我们先碰十分钟，说说下一款的方向';
  await user.logIn();
  await user.press('方海');
  await user.see(text);

  user.phone.storage.isFull = true;
  user.restart();
  user.phone.loseNetwork();
  await user.press('方海');
  await user.see(text);
  user.phone.close();
}
