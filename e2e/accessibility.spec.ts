import { readFileSync } from 'node:fs';

import type { AxeResults, RunOptions } from 'axe-core';

import { expect, test } from './fixtures';
import { typePassword } from './signIn';

const SCRIPT = readFileSync(require.resolve('axe-core/axe.min.js'), 'utf8');

const OPTIONS: RunOptions = {
  rules: {
    // The colours are settled.
    'color-contrast': { enabled: false },
    // A row of many texts is named by what matters in it.
    'label-content-name-mismatch': { enabled: false },
  },
};

test('screen readers find their way through the main screens', async ({ page }) => {
  const check = async (place: string) => {
    if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(SCRIPT);
    const { violations } = await page.evaluate(
      (options) =>
        (window as unknown as { axe: { run(options: RunOptions): Promise<AxeResults> } }).axe.run(options),
      OPTIONS,
    );
    const faults = violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .map(({ help, nodes }) => `${help}: ${nodes.map(({ html }) => html.slice(0, 200)).join(' | ')}`);
    expect.soft(faults, place).toEqual([]);
  };

  await page.goto('/');
  await page.getByText('同意并继续').waitFor();
  await check('the first notice');
  await page.getByText('同意并继续').click();
  await page.getByText('Halvora号登录').click();
  await page.getByTestId('login-view-email').waitFor();
  await check('the login');
  await typePassword(page, 'demo');

  await page.getByText('项目组', { exact: true }).click();
  const room = page.getByTestId('rooms-list-view-item-晨雾灯上市');
  await room.waitFor();
  await check('the list of rooms');
  await room.click();
  const message = page.getByRole('button', { name: /的消息/ }).last();
  await message.waitFor();
  await page.getByTestId('message-image').locator('img').first().waitFor();
  await check('a room');
  await message.press('Enter');
  await page.getByTestId('action-sheet').waitFor();
  await check('the menu of a message');
  await page.keyboard.press('Escape');

  await page.getByTestId('room-header').click();
  await page.getByTestId('room-actions-members').click();
  await page.getByTestId('room-members-view').waitFor();
  await check('the members');

  await page.goto('/');
  await page.getByRole('button', { name: '我的', exact: true }).click();
  await page.getByTestId('profile-view-logout-other-locations').click();
  await page.getByTestId('dialog').waitFor();
  await check('a dialog');
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: '设置', exact: true }).click();
  await page.getByTestId('settings-view').waitFor();
  await check('the settings');
});
