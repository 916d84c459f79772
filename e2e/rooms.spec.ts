/*
 * Checks the list of rooms: what each tab holds, how rows are ordered and counted, and what
 * swiping, searching and a lost connection do to it. Rows are found by name through "row", and
 * "listed" reads their order off the screen. That reading is a snapshot that does not wait, so it
 * is polled wherever the list may still be changing. Messages from others and failures are brought
 * about on the server, while the page is only watched.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { flick, swipe } from './room';
import { signIn } from './signIn';

const ROW = 'rooms-list-view-item-';

/**
 * A row may exist in the page without being shown, and a press on a locator that matches two
 * elements fails, hence the filter.
 */
const row = (page: Page, name: string) => page.getByTestId(ROW + name).filter({ visible: true });
const tab = (page: Page, name: string) => page.getByRole('tab', { name });

/** The rooms on screen from top to bottom. */
const listed = (page: Page) =>
  page.locator(`[data-testid^="${ROW}"]:visible`).evaluateAll((rows, start) => {
    // The place on screen decides, as the order of elements in the document need not be the same.
    const top = (element: Element) => element.getBoundingClientRect().top;
    // The function runs in the browser and cannot see ROW, so its length is handed over as
    // "start". The prefix has 21 characters, and slice(21) leaves just the room's name.
    return rows.sort((a, b) => top(a) - top(b)).map((each) => each.getAttribute('data-testid')!.slice(start));
  }, ROW.length);

test('each tab holds its own rooms', async ({ page, server }) => {
  await server.control('POST', 'reset', { seed: 'large' });
  await signIn(page);
  await expect(row(page, '穆寒')).toBeVisible();
  await tab(page, '群消息').click();
  await expect.poll(() => listed(page)).toEqual(['西南大区', '华南大区', '华东大区']);
  await tab(page, '讨论组').click();
  await expect.poll(() => listed(page)).toEqual(['退换货规则怎么写更清楚']);
  await tab(page, '项目组').click();
  // One expected room is awaited first. Otherwise the check that another is absent would also pass
  // on a list that has not loaded.
  await expect.poll(() => listed(page)).toContain('自己说的');
  expect(await listed(page)).not.toContain('全体成员');
});

test('the list keeps its place when others write, and after a search is back at its top', async ({
  page,
  server,
}) => {
  await server.control('POST', 'reset', { seed: 'large' });
  await signIn(page);
  // The wheel turns whatever lies under the mouse, so the mouse is put over the list first.
  await row(page, '王伟芳').hover();
  await page.mouse.wheel(0, 3000);
  await expect(row(page, '王伟芳')).not.toBeInViewport();
  const inView = row(page, (await listed(page))[6]!);
  const place = await inView.boundingBox();
  const unread = await tab(page, '个人消息').textContent();
  await server.writeAs('staff0400', '在吗');
  // The changed count shows that the message has arrived. Comparing places before that would prove
  // nothing.
  await expect(tab(page, '个人消息')).not.toHaveText(unread!);
  expect(await inView.boundingBox()).toEqual(place);

  await page.getByTestId('rooms-list-view-search').click();
  await row(page, '穆寒').click();
  await page.getByLabel('返回').click();
  // These three rows are in view together only when the list is back at its top.
  for (const name of ['王伟芳', '吴秀芳', '马健芳']) await expect(row(page, name)).toBeInViewport();
});

test('a message that comes before the list is not taken for all there is', async ({ page, server }) => {
  await server.control('POST', 'rules', { rules: [{ call: 'GET rooms.get', delay: 8000 }] });
  await signIn(page);
  // The message is sent only when the request for the list is on its way, so it surely overtakes
  // the answer held back for eight seconds.
  await expect.poll(() => server.log('GET rooms.get')).toHaveLength(1);
  await server.writeAs('luoyi', '在吗');
  await expect(row(page, '罗毅')).toContainText('在吗');
  await tab(page, '项目组').click();
  const waiting = page.getByLabel('请稍等').filter({ visible: true });
  // One room is known by now, but none of this tab. It has to show that it is waiting, not that
  // there is nothing.
  await expect(waiting).toBeVisible();
  await expect(page.getByText('暂无消息')).toBeHidden();
  await expect.poll(() => listed(page)).not.toEqual([]);
  await expect(waiting).toBeHidden();
});

test('a message raises its room and the counts, and reading elsewhere lowers them', async ({
  page,
  server,
}) => {
  await signIn(page);
  const mainTab = page.getByRole('button', { name: /^消息/ });
  // The numbers follow from one message: 4 and 20 become 5 and 21, and reading that room brings
  // back 4 and 20.
  await expect(tab(page, '个人消息')).toHaveText(/4$/);
  await expect(mainTab).toContainText('20');

  const { rid } = await server.writeAs('luoyi', '图纸改好了');
  await expect(row(page, '罗毅')).toContainText('图纸改好了');
  await expect(tab(page, '个人消息')).toHaveText(/5$/);
  await expect(mainTab).toContainText('21');
  // Below the favourite.
  await expect.poll(async () => (await listed(page)).slice(0, 2)).toEqual(['周可', '罗毅']);

  // Read through the server as the same user, the way another device would do it.
  await server.act('demo', 'POST subscriptions.read', { rid });
  await expect(tab(page, '个人消息')).toHaveText(/4$/);
  await expect(mainTab).toContainText('20');
});

test('without a server the stored rooms show, and later what changed meanwhile', async ({ page, server }) => {
  await signIn(page);
  await expect(row(page, '罗毅')).toBeVisible();
  // All nine rows must be there before the order is noted, or a half-loaded list would become the
  // measure.
  await expect.poll(() => listed(page)).toHaveLength(9);
  const before = await listed(page);
  await server.control('POST', 'sockets', { action: 'down' });
  await server.writeAs('luoyi', '图纸改好了');
  await page.reload();
  // The same order as before means that the message written meanwhile has not raised its room yet.
  await expect.poll(() => listed(page)).toEqual(before);
  await expect(page.getByText('等待网络连接')).toBeVisible();

  // The waiting begins before the connection returns, so that a quick request is not missed. The
  // pattern asks for "updatedSince": what is fetched is what has changed, not the whole list.
  const update = page.waitForRequest(/subscriptions\.get\?updatedSince=/);
  await server.control('POST', 'sockets', { action: 'restore' });
  await update;
  await expect(row(page, '罗毅')).toContainText('图纸改好了');
  await expect(page.getByText('等待网络连接')).toBeHidden();
});

test('a row is swiped to mark, favour and hide its room', async ({ page, server }) => {
  await signIn(page);
  // To the right a swipe uncovers the button for reading, to the left those for the favourite and
  // for hiding.
  await swipe(page, row(page, '苏晴'), 100);
  await page.getByText('读取', { exact: true }).click();
  await expect(tab(page, '个人消息')).toHaveText(/3$/);

  await swipe(page, row(page, '叶子'), -100);
  await expect(page.getByText('删除', { exact: true })).toBeInViewport();
  // Pulled back by a button, the row closes and presses nothing. Then the keyboard's first press counts.
  await swipe(page, page.getByText('删除', { exact: true }), 100);
  await expect(page.getByText('删除', { exact: true })).toBeHidden();
  await row(page, '叶子').press('Enter');
  await page.getByTestId('room-view-title-叶子').waitFor();
  await page.getByLabel('返回').click();

  await swipe(page, row(page, '叶子'), -100);
  await page.getByText('置顶', { exact: true }).click();
  await expect.poll(async () => (await listed(page)).slice(0, 2)).toEqual(['周可', '叶子']);
  await page.reload();
  await expect.poll(async () => (await listed(page)).slice(0, 2)).toEqual(['周可', '叶子']);

  const refusal = { call: 'POST im.close', status: 400, body: { success: false } };
  await server.control('POST', 'rules', { rules: [refusal] });
  // A pull of 240 hides the room without a button, where 100 only uncovers the buttons. The first
  // attempt meets the refusal and the row has to stay; the second finds the rule used up.
  await swipe(page, row(page, '方海'), -240);
  await page.getByText('OK', { exact: true }).click();
  await expect(row(page, '方海')).toBeVisible();
  await swipe(page, row(page, '方海'), -240);
  await expect(row(page, '方海')).toBeHidden();
});

test('the first tap after a quick swipe presses what it has uncovered', async ({ page }) => {
  await signIn(page);
  // "flick" measures its row at once and does not wait, so this trial tap makes sure that the row
  // has come to rest.
  await row(page, '叶子').tap({ trial: true });
  await flick(page, row(page, '叶子'), -150);
  await page.getByText('置顶', { exact: true }).tap();
  await expect.poll(async () => (await listed(page)).slice(0, 2)).toEqual(['周可', '叶子']);
});

for (const width of [390, 1280]) {
  test(`a conversation that takes long to begin takes nobody away, ${width} wide`, async ({
    page,
    server,
  }) => {
    await page.setViewportSize({ width, height: 844 });
    await signIn(page);
    const begin = 'POST im.create';
    const refusal = { call: begin, status: 400, body: { success: false, error: '不能和此人聊天' } };
    // The first attempt is refused, which brings up the button to try again. The second rule then
    // makes that new attempt slow.
    await server.control('POST', 'rules', { rules: [refusal] });
    await page.getByTestId('rooms-list-view-search').click();
    await page.getByTestId('rooms-list-view-search-input').fill('白鹭');
    await row(page, '白鹭').click();
    await expect(page.getByTestId('room-view-title-白鹭')).toBeInViewport();
    await expect(page.getByText('不能和此人聊天')).toBeVisible();

    await server.control('POST', 'rules', { rules: [{ call: begin, delay: 2000 }] });
    await page.getByText('重试').click();
    // On the narrow screen the conversation covers the list. On the wide one the list stays beside
    // it and there is nothing to go back from.
    if (width < 1000) await page.getByLabel('返回').click();
    await row(page, '周可').click();
    await page.getByTestId('messagebox-input').fill('还没写完');
    // The answer takes 2000 ms, so after 2500 it has come. Only then does it mean something that
    // the other room and its draft are still there.
    await page.waitForTimeout(2500);
    await expect(page.getByTestId('room-view-title-周可')).toBeInViewport();
    await expect(page.getByTestId('messagebox-input')).toHaveValue('还没写完');
  });
}

test('a search finds people to talk to, and each starts anew', async ({ page, server }) => {
  await signIn(page);
  const field = page.getByTestId('rooms-list-view-search-input');
  const search = async () => {
    await page.getByTestId('rooms-list-view-search').click();
    await expect(field).toHaveValue('');
    await field.fill('白鹭');
    await row(page, '白鹭').click();
    await expect(page.getByTestId('room-view-title-白鹭')).toBeInViewport();
    // The screen is there before the room.
    await expect.poll(() => server.log('POST im.create')).toHaveLength(1);
    await page.getByLabel('返回').click();
  };
  await search();
  // By now there is a room with her.
  await expect(row(page, '白鹭')).toBeVisible();
  // The log is not emptied in between, so its count of one also holds for this round: the room
  // must be found again and not created a second time.
  await search();

  await page.getByTestId('rooms-list-view-search').click();
  await field.press('Escape');
  await expect(field).toBeHidden();
});
