/*
 * Checks how the app behaves with two workspaces, each a chat server of its own. A fixture starts
 * the second server for a test and stops it afterwards, and notifications that name a host move
 * the app from one to the other. The tests cover questions left open at a change, sessions that
 * the server ends, and an address that redirects.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

import type { Page } from '@playwright/test';

import { startServer } from '../server';
import { chatServer, expect, test as base, type ChatServer } from './fixtures';
import { openNotification } from './notifications';
import { accept, signIn, typePassword } from './signIn';

/**
 * Keeps the port, as in localhost:3000, because servers on one machine differ in nothing else.
 */
const hostOf = ({ url }: ChatServer) => new URL(url).host;

/** A second workspace. */
const test = base.extend<{ other: ChatServer }>({
  other: async ({}, use) => {
    const { url, stop } = await startServer({ control: true });
    const other = chatServer(url);
    // Gives demo German texts here, so the composer's placeholder tells the two workspaces apart.
    await other.act('demo', 'POST users.setPreferences', { data: { language: 'de' } });
    await use(other);
    await stop();
  },
});

/** Logs in at the first workspace, then at the other. */
async function signInToBoth(page: Page, other: ChatServer, username: string) {
  await signIn(page);
  await openNotification(page, { host: hostOf(other) });
  await page.getByText('用户名登录').click();
  await typePassword(page, username);
  await page.getByTestId('room-list-view').waitFor();
}

/**
 * Hidden composers are left out, since Playwright refuses to act on a locator that matches more
 * than one element.
 */
const composer = (page: Page) => page.getByTestId('messagebox-input').filter({ visible: true });

/** By a notification, which opens a room there. Its language tells that the workspace has changed. */
async function enter(page: Page, server: ChatServer, placeholder: string) {
  await openNotification(page, { host: hostOf(server) });
  await expect(composer(page)).toHaveAttribute('placeholder', placeholder);
}

test('what a workspace asks is not left to be answered in another', async ({ page, server, other }) => {
  await signInToBoth(page, other, 'demo');
  await page.getByTestId('rooms-list-view-sidebar').click();
  await page.getByTestId('sidebar-logout').click();
  // The alert has to be seen first, or its absence after the change would prove nothing.
  await expect(page.getByRole('alert')).toBeVisible();
  await enter(page, server, '输入信息');
  await expect(page.getByRole('alert')).toHaveCount(0);

  await enter(page, other, 'Nachricht schreiben');
  const body = { success: false, errorType: 'totp-required', details: { method: 'password' } };
  await other.control('POST', 'rules', { rules: [{ call: 'POST chat.sendMessage', status: 400, body }] });
  await composer(page).fill('在吗');
  await page.getByTestId('messagebox-send-message').filter({ visible: true }).click();
  await expect(page.getByTestId('two-factor-server')).toHaveText(hostOf(other));
  await enter(page, server, '输入信息');
  await expect(page.getByTestId('two-factor')).toHaveCount(0);
});

test('a workspace that ends the session is offered again, with a way back', async ({ page, other }) => {
  await signInToBoth(page, other, 'second');
  await other.control('POST', 'logout', { username: 'second' });
  await page.getByRole('alert').getByText('OK').click();
  await expect(page.getByTestId('login-view-server')).toHaveText(hostOf(other));
  await page.goBack();
  await page.getByTestId('new-server-view-close').click();
  await expect(page.getByTestId('room-list-view')).toBeVisible();
});

test('a workspace that has ended the session is offered again however late its screen comes', async ({
  page,
  other,
}) => {
  await signInToBoth(page, other, 'second');
  // Leaves the app before the session ends, so that it can learn of this only at its next start.
  await page.goto('about:blank');
  await other.control('POST', 'logout', { username: 'second' });
  let arrive = () => {};
  // The promise runs its function at once, so arrive is already the real resolve when the route is
  // set. Requests for the further screens are held until it is called.
  const arrival = new Promise<void>((resolve) => (arrive = resolve));
  await page.route(/furtherScreens/, (route) => arrival.then(() => route.continue()));
  // Installed before the app loads, so that its timers follow this clock and twenty seconds can
  // pass without waiting for them.
  await page.clock.install();
  await page.goto(`/room?host=${hostOf(other)}`);
  await page.getByRole('alert').getByText('OK').click();
  await page.clock.runFor(20_000);
  arrive();
  await expect(page.getByTestId('login-view-server')).toHaveText(hostOf(other));
});

test('an address that leads on does so to where the workspace is now', async ({ page, server, other }) => {
  let goal = server.url;
  // Reads goal at each request, so a later change redirects elsewhere: /a leads to goal followed
  // by /a. A browser may keep a 301, so the second visit succeeds only if the gateway is asked
  // again.
  const gateway = createServer(({ url }, response) =>
    response.writeHead(301, { Location: goal + url, 'Access-Control-Allow-Origin': '*' }).end(),
  ).listen(0);
  const link = `/room?host=localhost:${(gateway.address() as AddressInfo).port}`;
  await accept(page);
  await page.goto(link);
  await expect(page.getByText('Halvora号登录')).toBeVisible();
  goal = other.url;
  await page.goto(link);
  await expect(page.getByText(hostOf(other))).toBeVisible();
  gateway.close();
});
