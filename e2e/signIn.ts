import { type Browser, expect, type Page } from '@playwright/test';

/** Opens the app for the first time and accepts the terms. */
export async function accept(page: Page) {
  await page.goto('/');
  await page.getByText('同意并继续').click();
  await page.getByText('Halvora号登录').waitFor();
}

export async function typePassword(page: Page, username: string, password = 'halvora-demo') {
  await page.getByTestId('login-view-email').fill(username);
  await page.getByTestId('login-view-password').fill(password);
  await page.keyboard.press('Enter');
}

export async function signIn(page: Page, username = 'demo') {
  await accept(page);
  await page.getByText('Halvora号登录').click();
  await typePassword(page, username);
  await page.getByTestId('room-list-view').waitFor();
}

/** Another device, with the app of that account on it. */
export async function signInElsewhere(browser: Browser, username: string) {
  const context = await browser.newContext();
  const page = await context.newPage();
  await signIn(page, username);
  return page;
}

/** Opens the drawer, which says who is logged in. */
export async function expectUser(page: Page, username: string) {
  await page.getByTestId('rooms-list-view-sidebar').click();
  await expect(page.getByTestId('sidebar-view').getByText(username, { exact: true })).toBeInViewport();
}
