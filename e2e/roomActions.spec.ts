/*
 * Leaves a room and a team from the actions view and checks what stays on screen afterwards. Both
 * tests sign in first and then call openActions, which goes from a tab to the room and presses its
 * header, so that they start where the leave button is. Both end by checking that the name is gone
 * and that no "OK" of a dialog is left standing.
 */
import { expect, type Page } from '@playwright/test';

import { test } from './fixtures';
import { signIn } from './signIn';

async function openActions(page: Page, tab: string, room: string) {
  await page.getByRole('tab', { name: tab }).click();
  await page.getByText(room, { exact: true }).first().click();
  await page.getByTestId('room-header').last().click();
  await page.getByTestId('room-actions-view').waitFor();
}

test('a room that the user leaves is gone, without a word of being removed', async ({ page }) => {
  await signIn(page);
  await openActions(page, '项目组', '周末去爬山');
  await page.getByTestId('room-actions-leave-channel').click();
  await page.getByText('是, 离开 它!').click();
  await expect(page.getByTestId('toast')).toHaveText('成功离开项目组');
  await expect(page.getByTestId('room-list-view')).toBeInViewport();
  await expect(page.getByText('周末去爬山', { exact: true })).toHaveCount(0);
  await expect(page.getByText('OK', { exact: true })).toHaveCount(0);
});

test.describe('beside the rooms list', () => {
  test.use({ viewport: { width: 1280, height: 800 } });

  test('a team goes with the rooms that have another owner, and leaves the column empty', async ({
    page,
  }) => {
    await signIn(page);
    await openActions(page, '群消息', '城市快闪店');
    await page.getByTestId('room-actions-leave-channel').click();

    // This room cannot be left, so the press brings a notice instead of a check mark. The notice
    // has to be closed before the next room is pressed.
    await page.getByTestId('select-list-view-item-popup-hangzhou').click();
    await expect(page.getByText('无法离开')).toBeVisible();
    await page.getByText('OK', { exact: true }).click();
    await page.getByTestId('select-list-view-item-popup-chengdu').click();
    await expect(page.getByTestId('popup-chengdu-checked')).toBeVisible();
    await expect(page.getByTestId('popup-hangzhou-checked')).toHaveCount(0);

    await page.getByTestId('select-list-view-submit').click();
    await expect(page.getByTestId('toast')).toHaveText('成功离开群');
    await expect(page.getByTestId('modal-sheet')).toHaveCount(0);
    // Without "exact" this also finds the name inside a longer text, so neither a row nor a title
    // may still show the team.
    await expect(page.getByText('城市快闪店')).toHaveCount(0);
    await expect(page.getByText('OK', { exact: true })).toHaveCount(0);
  });
});
