import assert from 'node:assert/strict';

import type { Platform } from './build';
import { User } from './user';

/** Less than the app waits before it tries again by itself. */
const SOON = 5000;

/** In China an iPhone lets nothing out before its owner has answered a question of the system, which lies over the app. */
export async function allowNetwork(platform: Platform, server: string) {
  const user = new User({ platform, server });
  const { phone } = user;
  phone.isOffline = true;
  await user.press('同意并继续');
  await user.see('重试');

  phone.isOffline = false;
  const answered = Date.now();
  phone.comeBack();
  await user.waitFor('the next try', () => phone.requests.length);
  assert.ok(Date.now() - answered < SOON, 'It waited');
  await user.see('Halvora号登录');
  phone.close();
}
