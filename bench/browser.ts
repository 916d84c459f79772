import { type BrowserContext, chromium, type Page } from '@playwright/test';

import { findChromium } from '../scripts/chromium';

export const launchBrowser = () => chromium.launch({ executablePath: findChromium() });

/** Waiting for something in the page evaluates text there, which the server's policy forbids. */
export const PHONE = { viewport: { width: 390, height: 844 }, locale: 'zh-CN', bypassCSP: true };

/** Opens the app for the first time, and the rooms list. */
export async function signIn(context: BrowserContext, url: string, username = 'demo'): Promise<Page> {
  const page = await context.newPage();
  await page.goto(url);
  await page.getByText('同意并继续').click();
  await page.getByText('Halvora号登录').click();
  await page.getByTestId('login-view-email').fill(username);
  await page.getByTestId('login-view-password').fill('halvora-demo');
  await page.keyboard.press('Enter');
  await page.locator('[data-testid^="rooms-list-view-item-"]').first().waitFor();
  await page.waitForLoadState('networkidle');
  return page;
}

/** Uses a test control of the server's. */
export async function control<Answer>(url: string, name: string, body: object): Promise<Answer> {
  const headers = { 'Content-Type': 'application/json' };
  const response = await fetch(`${url}/_control/${name}`, {
    method: 'POST',
    headers,
    body: JSON.stringify(body),
  });
  if (!response.ok) throw new Error(`${name}: ${await response.text()}`);
  return response.json() as Promise<Answer>;
}

export const act = <Answer>(url: string, as: string, call: string, params: object) =>
  control<Answer>(url, 'act', { as, call, params });
