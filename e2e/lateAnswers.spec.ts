/*
 * Holds back one answer of the server, leaves the screen that waits for it, and checks that the
 * answer does not disturb what the user does next. Every test sets its rule with `slowOnce` just
 * before the call in question, moves on while the answer is due, and then looks at the later
 * screen. The delays must be longer than the steps in between, or the answer would come before the
 * user has gone on.
 */
import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { signIn } from './signIn';

/**
 * Several screens can hold the same id at once, and only the visible one is meant.
 */
const seen = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
/**
 * With `times: 1` the rule is used up by the first such call, so a later one in the same test is
 * answered without the delay.
 */
const slowOnce = (server: ChatServer, call: string, delay: number) =>
  server.control('POST', 'rules', { rules: [{ call, delay, times: 1 }] });

test('a creation that was left neither covers nor closes the next form', async ({ page, server }) => {
  await signIn(page);
  await slowOnce(server, 'POST teams.create', 12_000);
  const fillForm = async (member: string, name: string) => {
    await seen(page, 'rooms-list-view-create-channel').click();
    await page.getByRole('menuitem', { name: '创建群' }).click();
    await seen(page, `select-users-view-item-${member}`).click();
    await seen(page, 'selected-users-view-submit').click();
    await seen(page, 'create-channel-name').fill(name);
  };
  await fillForm('second', '露营季');
  // Set up before the press, so it catches the answer to the first creation.
  const late = page.waitForResponse(/teams\.create/);
  await page.getByTestId('create-channel-submit').click();
  await page.getByTestId('loading-leave').click();
  // Two steps back, past the name form and the choice of members, so that the second creation
  // starts afresh.
  await page.goBack();
  await page.goBack();
  await fillForm('agent', '夜市组');
  await expect(page.getByTestId('loading')).toHaveCount(0);
  await late;
  // Time enough to open what was made.
  await page.waitForTimeout(1000);
  // A late answer that opened the finished group or closed the form would have taken this field
  // away.
  await expect(seen(page, 'create-channel-name')).toHaveValue('夜市组');

  await page.getByTestId('create-channel-submit').click();
  await expect(page.getByTestId('room-header').getByText('夜市组')).toBeVisible();
  await page.goBack();
  await page.getByRole('tab', { name: '群消息' }).click();
  // Leaving gave up only the waiting: the first group was still made and is listed.
  await expect(seen(page, 'rooms-list-view-item-露营季')).toBeVisible();
});

test('a removal from a team that was left does not end the choice for the next person', async ({
  page,
  server,
}) => {
  await signIn(page);
  await page.getByRole('tab', { name: '群消息' }).click();
  await seen(page, 'rooms-list-view-item-晨雾项目组').click();
  await page.getByTestId('room-header').click();
  await page.getByTestId('room-actions-members').click();
  await page.getByTestId('room-members-view-toggle-status').click();
  await slowOnce(server, 'POST teams.removeMember', 5000);
  const choose = async (username: string) => {
    await seen(page, `room-members-view-item-${username}`).click();
    await page.getByTestId('action-sheet-remove-from-team').click();
    await expect(seen(page, 'select-list-view')).toBeVisible();
  };
  await choose('second');
  await seen(page, 'select-list-view-submit').click();
  // The removal of the first person is still under way here, and the second choice opens within
  // its five seconds.
  await page.goBack();
  await choose('luoyi');
  // This message belongs to the first removal. It may appear over the second choice, which has to
  // stay open.
  await expect(page.getByTestId('toast')).toContainText('用户已被从');
  await expect(seen(page, 'select-list-view')).toBeVisible();
  await seen(page, 'select-list-view-submit').click();
  await expect(page.getByTestId('room-members-view-item-luoyi')).toHaveCount(0);
  await expect(page.getByTestId('room-members-view-item-second')).toHaveCount(0);
});

// Both widths run the same steps, because the list and the room share the screen only in the wide
// layout.
for (const width of [390, 1280]) {
  test(`a conversion leads back to the room, but nobody who has gone on, ${width} wide`, async ({
    page,
    server,
  }) => {
    for (const name of ['灯会筹备', '夜市筹备']) await server.act('demo', 'POST channels.create', { name });
    await page.setViewportSize({ width, height: 844 });
    await signIn(page);
    await page.getByRole('tab', { name: '项目组' }).click();
    const convert = async (name: string) => {
      await seen(page, `rooms-list-view-item-${name}`).click();
      await page.getByTestId('room-header').click();
      await page.getByTestId('room-actions-convert-to-team').click();
      await page.getByText('转化', { exact: true }).last().click();
    };
    await convert('灯会筹备');
    // The first conversion is not delayed and nobody leaves, so here the app itself has to lead
    // back to the room.
    await expect(page.getByTestId('room-actions-view')).toHaveCount(0);
    await expect(page.getByTestId('room-view-title-灯会筹备')).toBeVisible();

    // In the narrow layout the room covers the list, and the next room can be chosen only after
    // going back.
    if (width < 700) await page.goBack();
    await slowOnce(server, 'POST channels.convertToTeam', 4000);
    const late = page.waitForResponse(/convertToTeam/);
    await convert('夜市筹备');
    await page.getByTestId('room-actions-members').click();
    await late;
    // An absence can't be waited for, so the app gets a second in which it could wrongly leave the
    // members.
    await page.waitForTimeout(1000);
    await expect(page.getByTestId('room-members-view')).toBeVisible();
  });
}
