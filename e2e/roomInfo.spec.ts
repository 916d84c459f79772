import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { signIn } from './signIn';

const PHONE = { width: 390, height: 844 };
const TABLET = { width: 1280, height: 800 };

async function openChannel(page: Page, name: string) {
  await page.getByRole('tab', { name: '项目组' }).click();
  await page.getByTestId(`rooms-list-view-item-${name}`).filter({ visible: true }).click();
  await expect(page.getByTestId(`room-view-title-${name}`)).toBeInViewport();
}

for (const size of [PHONE, TABLET]) {
  test(`a room's title leads to its actions and its card, and back, ${size.width} wide`, async ({ page }) => {
    await page.setViewportSize(size);
    await signIn(page);
    await openChannel(page, '今天吃什么');
    await page.getByTestId('room-header').dblclick();
    const actions = page.getByTestId('room-actions-view');
    await expect(actions).toBeInViewport();
    await expect(page.getByTestId('modal-sheet')).toBeVisible({ visible: size === TABLET });
    await page.getByTestId('room-actions-info').click();
    const card = page.getByTestId('room-info-view');
    await expect(card.getByText('今天吃什么')).toBeInViewport();

    await page.goBack();
    await expect(card).toBeHidden();
    await expect(actions).toBeInViewport();
    if (size === TABLET) await page.keyboard.press('Escape');
    else await page.getByLabel('返回').filter({ visible: true }).last().click();
    await expect(actions).toBeHidden();
    await expect(page.getByTestId('room-view-messages')).toBeInViewport();
  });
}

test('people and rooms named in a message show who or what they are', async ({ page, server }) => {
  await server.writeAs('second', '问 @fanghai，或者去 #lunch');
  await signIn(page);
  await page.getByTestId('rooms-list-view-item-周可').filter({ visible: true }).click();
  const messages = page.getByTestId('room-view-messages');
  const card = page.getByTestId('room-info-view');
  for (const [named, title] of [
    [messages.getByText('@方海', { exact: true }), '方海'],
    [messages.getByText('#lunch', { exact: true }), '今天吃什么'],
    [messages.getByRole('button', { name: '周可', exact: true }).last(), '周可'],
  ] as const) {
    await named.click();
    await expect(card.getByTestId('room-info-view-name')).toHaveText(title);
    await page.goBack();
    await expect(card).toBeHidden();
  }
});

test('a room stays audible when the server refuses to mute it', async ({ page, server }) => {
  await signIn(page);
  await openChannel(page, '今天吃什么');
  await page.getByTestId('room-header').click();
  await page.getByTestId('room-actions-notifications').click();
  const receives = page.getByTestId('disableNotifications').getByRole('switch');
  await expect(receives).toBeChecked();

  const refusal = { call: 'POST rooms.saveNotification', status: 400, body: { success: false }, delay: 500 };
  await server.control('POST', 'rules', { rules: [refusal] });
  await receives.click();
  await expect(receives).not.toBeChecked();
  await expect(receives).toBeChecked();

  await receives.click();
  await expect(receives).not.toBeChecked();
  await page.reload();
  await openChannel(page, '今天吃什么');
  await page.getByTestId('room-header').click();
  await page.getByTestId('room-actions-notifications').click();
  await expect(receives).not.toBeChecked();
});
