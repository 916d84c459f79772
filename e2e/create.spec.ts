/*
 * Creates teams, group chats and discussions through the app's own forms and compares what is
 * shown with what the server was asked. `start` opens the menu on the room list, so a test has to
 * be back on that list before it begins another creation. `pick` fills the choice of people, and
 * `calls` gives the logged parameters that prove how often and with what a creation was sent.
 */
import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { choose } from './room';
import { signIn } from './signIn';

/**
 * Screens left behind may still hold elements with the same id; the filter keeps to the one in
 * view.
 */
const seen = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const pick = (page: Page, username: string) => seen(page, `select-users-view-item-${username}`).click();
const title = (page: Page, name: string) => page.getByTestId('room-header').getByText(name);

async function start(page: Page, entry: string) {
  await seen(page, 'rooms-list-view-create-channel').click();
  await page.getByRole('menuitem', { name: entry }).click();
}

/** What the server was given with each call of that name. */
async function calls(server: ChatServer, name: string) {
  return (await server.log(name)).map(({ params }) => params);
}

test('a team is made of the people picked; the same name again keeps the form', async ({ page, server }) => {
  await signIn(page);
  const create = async () => {
    await start(page, '创建群');
    await pick(page, 'second');
    await pick(page, 'agent');
    await seen(page, 'selected-users-view-submit').click();
    await page.getByTestId('create-channel-name').fill('露营季');
    await page.getByTestId('create-channel-type').click();
    // The double click stands for an impatient user. The log is compared with a list of exactly
    // one call, so a second request from the second click would fail the test.
    await page.getByTestId('create-channel-submit').dblclick();
  };
  await create();
  await expect(title(page, '露营季')).toBeVisible();
  expect(await calls(server, 'POST teams.create')).toEqual([
    expect.objectContaining({ name: '露营季', type: 1, users: ['second', 'agent'] }),
  ]);
  await page.goBack();

  await create();
  // The second run uses the name of the team just made, so the server's refusal has to surface as
  // a message.
  await page.getByText('同名群名已存在').waitFor();
  await page.getByText('OK').click();
  await expect(page.getByTestId('create-channel-name')).toHaveValue('露营季');
  // A name of nothing but spaces counts as no name, and the submit button goes away.
  await page.getByTestId('create-channel-name').fill('  ');
  await expect(page.getByTestId('create-channel-submit')).toBeHidden();
});

test('a group chat takes as many as the server allows', async ({ page, server }) => {
  // The limit includes the user: with 3, two others fit and the third pick brings up the notice.
  // Accordingly, the call below names `demo` and two more.
  await server.control('POST', 'settings', { DirectMesssage_maxUsers: 3 });
  await signIn(page);
  await start(page, '新消息');
  await seen(page, 'new-message-view-create-direct-message').click();
  for (const name of ['second', 'agent', 'luoyi']) await pick(page, name);
  await page.getByText('OK').click();
  // Going back gives the choice up.
  await page.goBack();
  await seen(page, 'new-message-view-create-direct-message').click();
  // Had `second` still been chosen from before, these two picks would exceed the limit and the
  // call would list other names.
  for (const name of ['agent', 'luoyi']) await pick(page, name);
  await seen(page, 'selected-users-view-submit').click();
  await expect(title(page, '苏晴')).toBeVisible();
  expect(await calls(server, 'POST im.create')).toEqual([{ usernames: 'demo,agent,luoyi' }]);
  await page.goBack();
  await expect(seen(page, 'rooms-list-view-create-channel')).toBeVisible();
});

test('a discussion about a message in a discussion opens beside it', async ({ page }) => {
  await signIn(page);
  await page.getByRole('tab', { name: '讨论组' }).click();
  await seen(page, 'rooms-list-view-item-日出曲线要不要让用户自己调').click();
  // Takes the last message that has some text, passing over elements whose content is empty or
  // blank.
  const message = page.locator('[data-testid^="message-"]').filter({ hasText: /\S/ }).last();
  await message.click({ button: 'right' });
  await choose(page, '开启一个话题');
  await page.getByTestId('multi-select-discussion-name').fill('默认几点亮');
  await page.getByTestId('create-discussion-submit').click();
  await expect(title(page, '默认几点亮')).toBeVisible();
  // Both belong to the same room.
  await expect(page.getByTestId('room-header-subtitle')).toHaveText('晨雾灯上市');
  // A single step back reaches the room list, so the new discussion took the place of the first
  // one instead of being stacked on it.
  await page.goBack();
  await expect(seen(page, 'rooms-list-view-create-channel')).toBeVisible();
});
