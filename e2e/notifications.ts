import type { Page } from '@playwright/test';

/** Opens a notification about a server's room, in place of one that a phone would show. */
export async function openNotification(page: Page, changes: Record<string, string>) {
  const beside = await page.context().newPage();
  await beside.goto(`/_control/push?${new URLSearchParams({ to: 'demo', ...changes })}`);
  await beside.close();
}
