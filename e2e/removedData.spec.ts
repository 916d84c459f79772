import type { BrowserContext, CDPSession, Page } from '@playwright/test';

import { expect, test as base } from './fixtures';
import { composer, openRoom } from './room';
import { signIn } from './signIn';

/** The pages of other walks keep their files in memory, where a browser has no trouble with them. */
const test = base.extend<{ context: BrowserContext }>({
  context: async ({ playwright, server }, use) => {
    const context = await playwright.chromium.launchPersistentContext('', { baseURL: server.url });
    await use(context);
    await context.close();
  },
});

const turn = (page: Page, isHidden: boolean) =>
  page.evaluate((hidden) => {
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, isHidden);

/** The browser's own dialog removes all, an extension only what it is told to. */
const remove = (browser: CDPSession, origin: string, storageTypes: string) =>
  browser.send('Storage.clearDataForOrigin', { origin, storageTypes });

async function signInAgain(page: Page) {
  await page.getByText('同意并继续').waitFor();
  await signIn(page);
  await openRoom(page, '周可');
}

for (const storageTypes of ['all', 'file_systems,indexeddb,local_storage']) {
  test(`a page begins anew once it was hidden after its data were removed: ${storageTypes}`, async ({
    page,
    server,
  }) => {
    await signIn(page);
    await openRoom(page, '周可');
    await composer(page).fill('写了一半');
    const browser = await page.context().newCDPSession(page);
    await remove(browser, server.url, storageTypes);
    await turn(page, true);
    // Whoever looks back at once finds the files still open.
    await page.waitForTimeout(500);
    await turn(page, false);
    await signInAgain(page);
    await expect(composer(page)).toHaveValue('写了一半');

    // Left at once, before anything is noticed.
    await remove(browser, server.url, storageTypes);
    await page.reload();
    await signInAgain(page);
  });
}

test('two open pages go on once their files were removed', async ({ page, server }) => {
  await signIn(page);
  const beside = await page.context().newPage();
  await beside.goto('/');
  await openRoom(beside, '周可');
  // A removal in the very moment in which one hands the other a file is beyond help.
  await page.waitForTimeout(1500);
  const browser = await page.context().newCDPSession(page);
  await remove(browser, server.url, 'file_systems');
  await server.writeAs('second', '还在吗');
  for (const one of [page, beside]) {
    const row = one.getByTestId('rooms-list-view-item-周可');
    // It may begin anew at any moment.
    await expect(async () => {
      if (!(await composer(one).isVisible())) await row.click({ timeout: 2000 });
      await expect(one.getByTestId('room-view-messages').getByText('还在吗')).toBeVisible({ timeout: 2000 });
    }).toPass({ timeout: 60_000 });
  }
});
