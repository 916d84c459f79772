/*
 * Walks through the contacts screen: opening people and groups, searching the directory, and
 * choosing several entries for a group message. The small helpers find the screen, its tabs and
 * its send button, while the two patterns tell rows of people from rows of groups. Server rules
 * and blocks are set before the list or sign-in that should feel them. The tests then check where
 * each step leads and whether a choice survives it.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { signIn } from './signIn';

const PERSON = /^contactItem-item-/;
const GROUP = /^directory-view-item-/;

const openContacts = (page: Page) => page.getByText('通讯录', { exact: true }).last().click();
const contacts = (page: Page) => page.getByTestId('directory-view');
const chooseList = (page: Page, name: string) => contacts(page).getByRole('tab', { name }).click();
const groupSend = (page: Page) => page.getByTestId('contacts-view-group-send');

test('contacts lead to conversations, groups and the directory, and back', async ({ page, server }) => {
  await signIn(page);
  await openContacts(page);
  await expect(page.getByTestId(PERSON).filter({ hasText: '周可、唐薇' })).toHaveCount(1);
  await page.getByTestId(PERSON).filter({ hasText: '方海' }).click();
  // Being in the viewport asks for more than being visible: a screen that is rendered but lies
  // outside the window would not pass.
  await expect(page.getByTestId('room-view-title-方海')).toBeInViewport();
  await page.getByTestId('header-back').click();

  await chooseList(page, '我的群');
  await page.getByTestId(GROUP).filter({ hasText: '客户体验组' }).click();
  await expect(page.getByTestId('room-view-title-客户体验组')).toBeInViewport();
  await page.getByTestId('header-back').click();
  await expect(page.getByTestId(GROUP).filter({ hasText: '客户体验组' })).toBeInViewport();

  // Until the server answers, the device lists what it knows.
  await server.control('POST', 'rules', {
    rules: [{ call: 'GET rooms.list', body: { success: false }, times: 1 }],
  });
  await chooseList(page, '项目组');
  await expect(page.getByTestId(GROUP).filter({ hasText: '今天吃什么' })).toBeVisible();

  await page.getByText('搜索更多联系人和群组').click();
  await page.getByTestId('directory-view-search').fill('罗毅');
  await page.getByTestId(GROUP).filter({ hasText: 'luoyi' }).click();
  await expect(page.getByTestId('room-view-title-罗毅')).toBeInViewport();
  await page.getByTestId('header-back').click();
  await expect(page.getByText('搜索更多联系人和群组')).toBeInViewport();
});

test('a choice of contacts outlasts scrolling and ends with its list', async ({ page }) => {
  await signIn(page);
  await openContacts(page);
  await chooseList(page, '项目组');
  await page.getByTestId('contacts-view-select').click();
  await expect(groupSend(page)).toBeDisabled();

  const rows = page.getByTestId(GROUP);
  // Last and first are tapped once and the second row twice, which takes it back: three rows
  // touched, two chosen. Scrolling then checks that rows drawn again still know their state.
  await rows.last().click();
  await rows.first().click();
  await rows.nth(1).click();
  await rows.nth(1).click();
  await rows.last().scrollIntoViewIfNeeded();
  await expect(page.getByRole('checkbox', { checked: true }).and(rows)).toHaveCount(2);
  await groupSend(page).click();
  await expect(page.getByText('群发消息').last()).toBeInViewport();
  await page.goBack();
  // The choice must still hold after the message screen was opened and left.
  await expect(page.getByRole('checkbox', { checked: true }).and(rows)).toHaveCount(2);

  await chooseList(page, '个人');
  // The rows of people are no checkboxes, so changing the list has ended the choosing itself and
  // not just emptied the choice.
  await expect(page.getByTestId(PERSON).and(page.getByRole('checkbox'))).toHaveCount(0);
  await expect(groupSend(page)).toBeDisabled();
});

test('a person who has blocked the user can be neither opened nor chosen', async ({ page, server }) => {
  const rid = await server.findConversation('fanghai');
  const { user } = await server.act<{ user: { _id: string } }>('fanghai', 'GET users.info', {
    username: 'demo',
  });
  // The block is made by the other side and before the sign-in, so the app learns of it with its
  // first load.
  await server.act('fanghai', 'method blockUser', [{ rid, blocked: user._id }]);
  await signIn(page);
  await expect(page.getByTestId('room-list-view').getByText('方海')).toBeVisible();
  await openContacts(page);
  const person = page.getByTestId(PERSON).filter({ hasText: '方海' });

  // The first round taps the person to open the conversation, the second to choose them; both must
  // end in the same notice. The send button being disabled afterwards shows that the second tap
  // chose nobody.
  for (const choose of [false, true]) {
    if (choose) await page.getByTestId('contacts-view-select').click();
    await person.click();
    await expect(page.getByText('该房间只读或被屏蔽')).toBeVisible();
    await page.getByText('OK', { exact: true }).click();
  }
  await expect(groupSend(page)).toBeDisabled();
});
