/*
 * Drives the members list, the removal from a team and the invite link of a room in a browser. The
 * tests sign in, go through openActions to the room's actions and press there as a user would.
 * What other devices do is played by server.act, without a touch on the page, so the open screens
 * have to follow by themselves. The server's log then shows which calls were made.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { signIn } from './signIn';

async function openActions(page: Page, name: string) {
  await page.getByTestId('rooms-list-view-search').click();
  await page.getByTestId('rooms-list-view-search-input').fill(name);
  // Screens that stay in the document behind this one may hold the same row, and a click fails
  // when its locator matches more than one element.
  await page.getByTestId(`rooms-list-view-item-${name}`).filter({ visible: true }).click();
  await page.getByTestId('room-header').click();
}

test('all members of a channel: one is found and muted, and the next time unmuting is offered', async ({
  page,
}) => {
  await signIn(page);
  await openActions(page, '福建门店联络群');
  await page.getByTestId('room-actions-members').click();
  // Far down the list, and not online.
  await page.getByTestId('room-members-view-search').fill('周可');
  await page.getByTestId('room-members-view-toggle-status').click();
  const member = page.getByTestId('room-members-view-item-second');
  await member.click();
  await page.getByTestId('action-sheet-mute-user').click();
  // With exact, 取消静音 does not match; last takes the match that comes latest in the document. The
  // double press still has to end in one muting.
  await page.getByText('静音', { exact: true }).last().dblclick();
  await expect(page.getByTestId('toast')).toHaveText('用户已被静音');
  await expect(page.getByTestId('toast')).toBeHidden();
  await member.click();
  // 取消静音 contains 静音, so it takes the longer text to tell that the sheet knows of the muting.
  await expect(page.getByTestId('action-sheet-mute-user')).toContainText('取消静音');
});

test('a room that turns private on another device does so in its open header, actions and members too', async ({
  page,
  server,
}) => {
  const { channel } = await server.act<{ channel: { _id: string } }>('demo', 'POST channels.create', {
    name: '灯会筹备',
    members: ['second'],
  });
  await signIn(page);
  await openActions(page, '灯会筹备');
  const header = page.getByTestId('room-header');
  const open = await header.innerText();
  await page.getByTestId('room-actions-members').click();
  await page.getByTestId('room-members-view-toggle-status').click();
  const member = page.getByTestId('room-members-view-item-second');
  // The list must have loaded while the room is still public. Otherwise it could simply open as
  // that of a private one, and nothing would have changed under it.
  await member.waitFor();

  await server.act('demo', 'method saveRoomSettings', [channel._id, { roomType: 'p' }]);
  await expect.poll(() => header.innerText()).not.toBe(open);
  await member.click();
  await page.getByTestId('action-sheet-set-moderator').click();
  await expect(page.getByTestId('toast')).toContainText('周可');
  const calls = (await server.log()).map(({ call }) => call);
  // The room came from channels.create. A call under groups shows that the open list went by the
  // new type.
  expect(calls).toContain('POST groups.addModerator');
});

test('an open list of members follows who leaves and who comes on other devices', async ({
  page,
  server,
}) => {
  const { group } = await server.act<{ group: { _id: string } }>('demo', 'POST groups.create', {
    name: '灯会筹备',
    members: ['second'],
  });
  await signIn(page);
  await openActions(page, '灯会筹备');
  await page.getByTestId('room-actions-members').click();
  await page.getByTestId('room-members-view-toggle-status').click();
  const member = page.getByTestId('room-members-view-item-second');
  // toBeHidden also passes for a row that never was there, so the row has to be seen once before
  // the leaving.
  await member.waitFor();

  await server.act('second', 'POST groups.leave', { roomId: group._id });
  await expect(member).toBeHidden();
  await server.act('demo', 'method addUsersToRoom', [{ rid: group._id, users: ['second'] }]);
  await expect(member).toBeVisible();
});

test('who leaves a team leaves the chosen rooms of it too', async ({ page, server }) => {
  await signIn(page);
  await openActions(page, '晨雾项目组');
  await page.getByTestId('room-actions-members').click();
  await page.getByTestId('room-members-view-toggle-status').click();
  const member = page.getByTestId('room-members-view-item-second');
  await member.click();
  await page.getByTestId('action-sheet-remove-from-team').click();
  await page.getByText('晨雾灯草图').filter({ visible: true }).last().click();
  // Pressed twice, yet the log may hold one call: toEqual compares the whole array, and a second
  // entry would fail it.
  await page.getByTestId('select-list-view-submit').dblclick();
  await expect(page.getByTestId('toast')).toHaveText('用户已被从 晨雾项目组 移除');
  await expect(page.getByTestId('room-members-view')).toBeInViewport();
  await expect(member).toBeHidden();
  const calls = await server.log('POST teams.removeMember');
  expect(calls).toEqual([
    expect.objectContaining({ params: expect.objectContaining({ rooms: [expect.any(String)] }) }),
  ]);
});

test('an invite link is copied where nothing can be shared, and made anew on other terms', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await signIn(page);
  await openActions(page, '福建门店联络群');
  await page.getByTestId('room-actions-invite-user').click();
  const link = page.getByTestId('invite-users-view-link');
  // The field may not have its link yet. This waits for it, as inputValue takes whatever the field
  // holds at that moment.
  await expect(link).toHaveValue(/path=invite%2F/);
  const first = await link.inputValue();
  await page.getByTestId('invite-users-view-share').click();
  await expect(page.getByTestId('toast')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(first);

  await page.getByTestId('invite-users-view-edit').click();
  await page.getByTestId('invite-users-edit-view-days').click();
  await page.getByTestId('multi-select-item-永不').click();
  await page.getByTestId('invite-users-edit-view-uses').click();
  await page.getByTestId('multi-select-item-10').click();
  await page.getByTestId('invite-users-edit-view-create').dblclick();
  await expect(page.getByTestId('invite-users-view')).toContainText('您的邀请链接将在10次使用后到期');
  // Another address than before shows that the double press on create led to a new link, and not
  // just to a new text about 10 uses.
  await expect(link).not.toHaveValue(first);
});
