/*
 * Checks the directory search and the rooms of a team, partly while the server changes things
 * underneath. The directory tests type into the search field and watch the hits; the team tests go
 * through openTeam and find their rows with inTeam. Calls to the server slow down an answer,
 * delete a room or convert a team while the page still shows the earlier state.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { signIn } from './signIn';

const ROOM = /^rooms-list-view-item-/;
/**
 * The main room list uses the same id prefix, as openTeam shows. Looking inside the team's own
 * view keeps those rows out of the counts.
 */
const inTeam = (page: Page) => page.getByTestId('team-channels-view').getByTestId(ROOM);

async function openTeam(page: Page, name: string) {
  // Needs a signed-in page and a team that is listed under this tab; it leaves the page on the
  // team's list of rooms.
  await page.getByRole('tab', { name: '群消息' }).click();
  await page.getByTestId(`rooms-list-view-item-${name}`).click();
  await page.getByTestId('room-view-header-team-channels').click();
}

test('the directory lists all hits but oneself, and answers to the newest text only', async ({
  page,
  server,
}) => {
  await signIn(page);
  await page.getByTestId('rooms-list-view-create-channel').click();
  await page.getByText('添加联系人').click();
  const field = page.getByTestId('directory-view-search');
  const found = page.getByTestId(/^directory-view-item-/);
  // Counts from the server's log, so the numbers add up through the test: 3 requests for 林, then a
  // fourth for 方.
  const pages = async () => (await server.log('GET directory')).length;

  await field.fill('林');
  await expect(found.first()).toBeVisible();
  const seen = new Set<string>();
  // Each pass adds the rows present now and scrolls on. The set lives outside the retried
  // function, so texts from a failed pass are kept, rows that the list has since dropped still
  // count, and a text seen twice counts once.
  await expect(async () => {
    for (const text of await found.allInnerTexts()) seen.add(text);
    await found.last().hover();
    await page.mouse.wheel(0, 400);
    expect(seen.size).toBe(43);
  }).toPass({ intervals: [100] });
  expect([...seen].join()).not.toContain('Halvora号:demo');
  // One more pull at the end of the list must not ask for a further page: the 43 hits took three
  // requests.
  await page.mouse.wheel(0, 2000);
  expect(await pages()).toBe(3);

  // Holds back one directory answer by 1500 ms. Waiting for the fourth request before typing on
  // makes sure that the search for 方 uses up this rule, not the one for 方海.
  await server.control('POST', 'rules', { rules: [{ call: 'GET directory', delay: 1500, times: 1 }] });
  await field.fill('方');
  await expect.poll(pages).toBe(4);
  const late = page.waitForResponse(/directory/);
  await field.fill('方海');
  await expect(found).toHaveCount(1);
  await late;
  await expect(found).toHaveCount(1);

  await found.click();
  await expect(page.getByTestId('room-view-title-方海')).toBeVisible();
  await page.getByTestId('header-back').click();
  await expect(page.getByRole('heading', { name: '通讯录' })).toBeInViewport();
});

test('a found room that is gone says so, and leaves the list', async ({ page, server }) => {
  const { channel } = await server.act<{ channel: { _id: string } }>('second', 'POST channels.create', {
    name: '快闪群',
  });
  await signIn(page);
  await page.getByTestId('rooms-list-view-create-channel').click();
  await page.getByText('添加联系人').click();
  await page.getByTestId('directory-view-search').fill('快闪群');
  await page.getByTestId('directory-view-scope-channels').click();
  const found = page.getByTestId(/^directory-view-item-/);
  await expect(found).toHaveCount(1);
  // Deleted after the hit is on screen, so the click goes to a room that the page still believes
  // in.
  await server.act('second', 'POST channels.delete', { roomId: channel._id });
  await found.click();
  await expect(page.getByText('群已不存在，或您无权查看')).toBeVisible();
  await page.getByText('OK', { exact: true }).click();
  await expect(found).toHaveCount(0);
});

test('an owner gives rooms to a team and takes them away', async ({ page }) => {
  await signIn(page);
  await openTeam(page, '晨雾项目组');
  await expect(inTeam(page)).toHaveCount(3);

  await page.getByTestId('team-channels-view-create').click();
  await page.getByTestId('add-channel-team-view-add-existing').click();
  await page.getByText('给新灯起名字').click();
  await page.getByTestId('add-existing-channel-view-submit').click();
  // A locator is looked up anew at each use, so this one follows the row through its changes and
  // can tell at the end that none is left.
  const added = inTeam(page).filter({ hasText: '给新灯起名字' });
  await expect(added).toBeVisible();

  await added.click({ button: 'right' });
  await page.getByTestId('action-sheet-auto-join').click();
  await expect(added.getByText('自动加入')).toBeVisible();
  await added.click({ button: 'right' });
  await page.getByTestId('action-sheet-remove-from-team').click();
  await page.getByText('是, 移除 它!').click();
  await expect(added).toHaveCount(0);

  await inTeam(page).filter({ hasText: '晨雾灯草图' }).click({ button: 'right' });
  await page.getByTestId('action-sheet-delete').click();
  await page.getByText('是, 删除 它!').click();
  // Three at first, one added and taken out again, then one deleted: 3 + 1 - 1 - 1 = 2.
  await expect(inTeam(page)).toHaveCount(2);
});

test('a plain member opens the rooms of a team and changes none', async ({ page }) => {
  await signIn(page);
  await openTeam(page, '客户体验组');
  const room = inTeam(page).filter({ hasText: '客服常用语' });
  // For a plain member the right click must bring up nothing that covers the list; the ordinary
  // click further down still has to reach the room.
  await room.click({ button: 'right' });
  await expect(page.getByTestId('team-channels-view-search')).toBeVisible();
  await expect(page.getByTestId('team-channels-view-create')).toHaveCount(0);
  await room.click();
  await expect(page.getByTestId('room-view-title-客服常用语')).toBeVisible();
});

test('the rooms of a team that another device turns into a channel close, and say so', async ({
  page,
  server,
}) => {
  await signIn(page);
  await openTeam(page, '晨雾项目组');
  await expect(inTeam(page)).toHaveCount(3);
  // The same account acts here, but past the page, as a second device would.
  await server.act('demo', 'POST teams.convertToChannel', { teamId: 'mist-team' });
  await expect(page.getByText('晨雾项目组 刚被他人转化')).toBeVisible();
  await page.getByText('OK', { exact: true }).click();
  await expect(page.getByTestId('team-channels-view')).toHaveCount(0);
  await expect(page.getByTestId('room-view-title-晨雾项目组')).toBeVisible();
});
