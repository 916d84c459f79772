/*
 * Announces a forced version 99.0.1 and checks that a browser still reaches a chat, with no
 * app-version call in the server's log.
 */
import { expect, test } from './fixtures';
import { signIn } from './signIn';

test('an update that phones must install keeps nobody out in a browser', async ({ page, server }) => {
  await server.control('POST', 'app', { version: '99.0.1', force: true });
  await signIn(page);
  await page.getByTestId('rooms-list-view-item-方海').click();
  await expect(page.getByTestId('messagebox-input')).toBeVisible();
  expect((await server.log()).filter(({ call }) => call.includes('app-version'))).toEqual([]);
});
