/*
 * Checks the cards and settings of rooms: how they open and close at two widths, what a name in a
 * message leads to, and what is kept after a change. openChannel brings a test to an open room,
 * from where the header leads to the actions and these to the card or the notifications. Where the
 * server has to refuse or its record counts, the tests set rules for it beforehand or read its log
 * afterwards.
 */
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

// The whole way is walked once for each size, since the actions lie in a sheet on the wide screen
// and fill the narrow one.
for (const size of [PHONE, TABLET]) {
  test(`a room's title leads to its actions and its card, and back, ${size.width} wide`, async ({ page }) => {
    await page.setViewportSize(size);
    await signIn(page);
    await openChannel(page, '今天吃什么');
    // The second press comes while the first is still opening the actions. Were they opened twice,
    // the one step that closes them below would leave a copy standing.
    await page.getByTestId('room-header').dblclick();
    const actions = page.getByTestId('room-actions-view');
    await expect(actions).toBeInViewport();
    // With "visible: false" this expects the opposite, so the phone must show no sheet.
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
  // What is written and what the card shows differ: "#lunch" stays as it was typed, while its card
  // bears the room's title. The last entry is the author's name, of which the latest button is
  // pressed.
  for (const [named, title] of [
    [messages.getByText('@方海', { exact: true }), '方海'],
    [messages.getByText('#lunch', { exact: true }), '今天吃什么'],
    [messages.getByRole('button', { name: '周可', exact: true }).last(), '周可'],
  ] as const) {
    await named.click();
    await expect(card.getByTestId('room-info-view-name')).toHaveText(title);
    // The card has to be closed before the next name can be pressed.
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

  // The half second before the refusal is what lets the switch be seen off. With an instant answer
  // it could be back on before the first check looks.
  const refusal = { call: 'POST rooms.saveNotification', status: 400, body: { success: false }, delay: 500 };
  await server.control('POST', 'rules', { rules: [refusal] });
  await receives.click();
  await expect(receives).not.toBeChecked();
  await expect(receives).toBeChecked();

  // The rule was used up by the first call, so this one goes through. The reload then shows that
  // the choice was stored and not just drawn.
  await receives.click();
  await expect(receives).not.toBeChecked();
  await page.reload();
  await openChannel(page, '今天吃什么');
  await page.getByTestId('room-header').click();
  await page.getByTestId('room-actions-notifications').click();
  await expect(receives).not.toBeChecked();
});

test('a login that the browser fills in becomes neither topic nor password of a room', async ({
  page,
  server,
}) => {
  await server.act('demo', 'POST channels.create', { name: '露营' });
  await signIn(page);
  await openChannel(page, '露营');
  await page.getByTestId('room-header').click();
  await page.getByTestId('room-actions-info').click();
  await page.getByTestId('room-info-view-edit-button').click();
  const password = page.getByTestId('room-info-edit-view-password');
  // Else browsers take it for the login's, and save it as that.
  await expect(password).toHaveAttribute('autocomplete', 'one-time-code');

  // As a browser does it: without turning to the fields.
  for (const field of [page.getByTestId('room-info-edit-view-topic'), password]) {
    await field.evaluate((input: HTMLInputElement) => {
      // Taking the setter from the prototype passes by one that a UI library may have put on the
      // element itself. The page then learns of the text from the event alone.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, 'demo');
      input.dispatchEvent(new Event('input', { bubbles: true }));
    });
    await expect(field).toHaveValue('');
  }
  await page.getByTestId('room-info-edit-view-announcement').fill('周六出发');
  await page.getByTestId('room-info-edit-view-submit').click();
  await expect(page.getByText('设置修改成功!')).toBeVisible();
  const [saved] = await server.log('method saveRoomSettings');
  // The closing brace right after the announcement is part of the check: a topic or password sent
  // along in the same object would stand between them, and the text would not be found.
  expect(JSON.stringify(saved)).toContain('{"roomAnnouncement":"周六出发"}');
});
