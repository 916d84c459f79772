import type { Page } from '@playwright/test';

import { startServer } from '../server';
import { chatServer, expect, test as base, type ChatServer } from './fixtures';
import { openNotification } from './notifications';
import { signIn, typePassword } from './signIn';

const hostOf = ({ url }: ChatServer) => new URL(url).host;

/** A second workspace, in which the user is logged in too and is at the moment. */
const test = base.extend<{ other: ChatServer }>({
  other: async ({ page }, use) => {
    const { url, stop } = await startServer({ control: true });
    const other = chatServer(url);
    await other.act('demo', 'POST users.setPreferences', { data: { language: 'de' } });
    await signIn(page);
    await openNotification(page, { host: hostOf(other) });
    await page.getByText('Halvora号登录').click();
    await typePassword(page, 'demo');
    await page.getByTestId('room-list-view').waitFor();
    await use(other);
    await stop();
  },
});

/** By a notification, which opens a room there. */
async function enter(page: Page, server: ChatServer) {
  await openNotification(page, { host: hostOf(server) });
  await page.getByTestId('room-header').waitFor();
}

test('what a workspace asks is not left to be answered in another', async ({ page, server, other }) => {
  const composer = page.getByTestId('messagebox-input').filter({ visible: true });
  await page.getByTestId('rooms-list-view-sidebar').click();
  await page.getByTestId('sidebar-logout').click();
  await expect(page.getByRole('alert')).toBeVisible();
  await enter(page, server);
  await expect(page.getByRole('alert')).toHaveCount(0);
  // Nor does an account without a language speak that of the other.
  await expect(composer).toHaveAttribute('placeholder', '输入信息');

  await enter(page, other);
  const body = { success: false, errorType: 'totp-required', details: { method: 'password' } };
  await other.control('POST', 'rules', { rules: [{ call: 'POST chat.sendMessage', status: 400, body }] });
  await composer.fill('在吗');
  await page.getByTestId('messagebox-send-message').filter({ visible: true }).click();
  await expect(page.getByTestId('two-factor-server')).toHaveText(hostOf(other));
  await enter(page, server);
  await expect(page.getByTestId('two-factor')).toHaveCount(0);
});

test('a workspace that ends the session is offered again, with a way back', async ({ page, other }) => {
  await other.control('POST', 'logout', { username: 'demo' });
  await page.getByRole('alert').getByText('OK').click();
  await expect(page.getByTestId('login-view-server')).toHaveText(hostOf(other));
  await page.getByRole('link', { name: '返回' }).click();
  await page.getByTestId('new-server-view-close').click();
  await expect(page.getByTestId('room-list-view')).toBeVisible();
});
