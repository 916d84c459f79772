/*
 * Checks which conversation counts as being looked at, and where the focus goes when one is opened
 * by key. Another account writes through `server.writeAs`, and the unread count is read from the
 * accessible name of the room's row, where it appears as a number before 通知. A room that is
 * covered by its thread or by another tab has to gather such a count, and lose it once it is shown
 * again.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { composer } from './room';
import { signIn } from './signIn';

const SECOND = '周可';

const row = (page: Page, name: string) => page.getByTestId(`rooms-list-view-item-${name}`);
const title = (page: Page, name: string) =>
  page.getByTestId(`room-view-title-${name}`).filter({ visible: true });
const banner = (page: Page) => page.getByTestId('in-app-notification');

test.describe('with two columns', () => {
  test.use({ viewport: { width: 1024, height: 768 } });

  test('the room that is chosen is the one shown, and nothing else is read', async ({ page, server }) => {
    const { _id: tmid, rid } = await server.writeAs('second', '开个帖子');
    // The `tmid` makes this an answer to the message just written, which gives the room a thread
    // to open.
    await server.act('second', 'POST chat.sendMessage', { message: { rid, tmid, msg: '帖子里' } });
    await signIn(page);
    const conversation = row(page, SECOND);
    await conversation.click();
    await expect(conversation).not.toHaveAccessibleName(/通知/);
    await page.getByTestId('room-view').getByText('帖子里').click();
    // The thread lies above its room, and both remain in the page.
    await expect(page.getByTestId('room-view')).toHaveCount(2);

    // The thread hides what is written in its room.
    await server.writeAs('second', '在房间里');
    await expect(banner(page)).toContainText('在房间里');
    await expect(conversation).toHaveAccessibleName(/1 通知/);

    // From a thread to another room and back to its own: each at the first press, none above another.
    for (const name of ['方海', SECOND]) {
      await row(page, name).click();
      await expect(title(page, name)).toBeVisible();
      // A single view is left, so the thread has gone and the rooms do not pile up.
      await expect(page.getByTestId('room-view')).toHaveCount(1);
    }
    await expect(conversation).not.toHaveAccessibleName(/通知/);

    await page.getByText('联系人', { exact: true }).click();
    await server.writeAs('second', '没人看到');
    // The room is still the chosen one, but the contacts stand in its place, so the message must
    // not count as read.
    await expect(conversation).toHaveAccessibleName(/1 通知/);
    await page.getByText('消息', { exact: true }).last().click();
    await expect(conversation).not.toHaveAccessibleName(/通知/);
  });

  test('a key on a room leads into it', async ({ page }) => {
    await signIn(page);
    for (const name of ['方海', '周可']) {
      await row(page, name).press('Enter');
      await expect(page.getByRole('group', { name, exact: true })).toBeFocused();
    }
    await expect(composer(page)).toBeVisible();
  });
});
