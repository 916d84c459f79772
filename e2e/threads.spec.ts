/*
 * Covers the list of a room's threads with its filter, search and bells, the way from a reply to
 * its place, quotes that lead back into the same room, and a first message that changes or
 * vanishes. The server prepares messages or refuses calls, the page is driven by clicks and
 * scrolling, and the outcome is read from the page or from the server's log. Order matters: a rule
 * has to be set before the action it is meant to affect.
 */
import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { choose, hold, openRoom, sendText } from './room';
import { signIn } from './signIn';

const BELL = /^thread-follow-/;
/**
 * The full-width colon in the pattern sets the rows apart from the view's own controls, such as
 * thread-messages-view-filter, whose ids begin the same way.
 */
const rows = (page: Page) =>
  page.getByTestId('thread-messages-view').getByTestId(/^thread-messages-view-.*：/);

/**
 * A running total, not a count since the last look: what earlier steps caused is included in the
 * number expected.
 */
const countCalls = async (server: ChatServer, name: string) => (await server.log(`GET chat.${name}`)).length;

async function openThreads(page: Page) {
  // Waits for a first room, so that the search does not begin on a list that is still empty.
  await page
    .getByTestId(/^rooms-list-view-item-/)
    .first()
    .waitFor();
  await page.getByTestId('rooms-list-view-search').click();
  await page.getByTestId('rooms-list-view-search-input').fill('产品答疑');
  await page.getByTestId('rooms-list-view-item-产品答疑').click();
  await page.getByTestId('room-view-header-threads').click();
}

test('all threads of a room are found, by scrolling, by filter and by a word', async ({ page, server }) => {
  await signIn(page);
  await openThreads(page);
  await expect(rows(page).first()).toBeVisible();
  expect(await countCalls(server, 'getThreadsList')).toBe(1);
  await expect(async () => {
    await rows(page).last().hover();
    await page.mouse.wheel(0, 1000);
    // The short timeout makes a miss cheap: toPass then hovers over the row that is last by now
    // and scrolls again.
    await expect(rows(page).getByText('晨曦台灯：客户问灯罩')).toBeInViewport({ timeout: 100 });
  }).toPass();
  await page.mouse.wheel(0, 3000);
  // A surplus request would need a moment to reach the log, so half a second passes before the
  // count. Two list requests must do for the whole room.
  await page.waitForTimeout(500);
  expect(await countCalls(server, 'getThreadsList')).toBe(2);

  await page.getByTestId('thread-messages-view-filter').click();
  await page.getByText('未读', { exact: true }).click();
  await page.getByTestId('thread-filter-backdrop').click({ position: { x: 200, y: 600 } });
  await expect(page.getByText('当前没有未读的讨论串')).toBeVisible();
  await page.getByTestId('thread-messages-view-filter').click();
  await page.getByTestId('thread-filter-all').click();
  await page.keyboard.press('Escape');
  await expect(page.getByTestId('thread-filter-all')).toHaveCount(0);

  await page.getByTestId('thread-messages-view-search-icon').click();
  await page.getByTestId('thread-messages-view-search-header').fill('嗡嗡');
  // The same ten are expected after the visit to a thread, which shows that going back keeps the
  // search word.
  await expect(rows(page)).toHaveCount(10);
  await rows(page).first().dblclick();
  await expect(page.getByText('请客户录一段声音').last()).toBeVisible();
  await page.getByTestId('header-back').last().click();
  await expect(rows(page)).toHaveCount(10);
});

test('a bell shows what the server has agreed to, and still does after a reload', async ({
  page,
  server,
}) => {
  await signIn(page);
  await openThreads(page);
  // Looked up afresh at each use, so the same locator finds the bell again after the reload.
  const bell = rows(page).first().getByTestId(BELL);
  await expect(bell).toHaveAttribute('aria-pressed', 'true');
  // Spent after one use: the first click is refused and the bell must stay pressed, the second
  // gets through and turns it off.
  const refusal = { call: 'POST chat.unfollowMessage', status: 400, body: { success: false }, times: 1 };
  await server.control('POST', 'rules', { rules: [refusal] });
  await bell.click();
  await page.getByText('OK', { exact: true }).click();
  await expect(bell).toHaveAttribute('aria-pressed', 'true');
  await bell.click();
  await expect(bell).toHaveAttribute('aria-pressed', 'false');
  await page.reload();
  await openThreads(page);
  await expect(bell).toHaveAttribute('aria-pressed', 'false');
  // One sync in total over both openings of the list, before and after the reload.
  await expect.poll(() => countCalls(server, 'syncThreadsList')).toBe(1);
});

test('without a network stored threads show, and no room is said to have none', async ({ page, server }) => {
  await signIn(page);
  await openThreads(page);
  await expect(rows(page).first()).toBeVisible();
  // Going back and in again opens the view anew, this time with both thread calls answering 500.
  // The rows seen then have to come from what the first visit stored.
  await page.goBack();
  const failure = { status: 500, body: { success: false } };
  await server.control('POST', 'rules', {
    rules: ['syncThreadsList', 'getThreadsList'].map((name) => ({ call: `GET chat.${name}`, ...failure })),
  });
  await page.getByTestId('room-view-header-threads').click();
  await expect(rows(page).first()).toBeVisible();
  await page.getByTestId('thread-messages-view-filter').click();
  await page.getByTestId('thread-filter-unread').click();
  await page.getByTestId('thread-filter-close').click();
  // The filter leaves no row to show, but while the server fails the view cannot know that there
  // is none. It must offer another try instead of the empty message.
  await expect(page.getByText('重试')).toBeVisible();
  await expect(page.getByText('当前没有未读的讨论串')).toHaveCount(0);
  const calls = await countCalls(server, 'syncThreadsList');
  await page.waitForTimeout(1000);
  // It is asked for again by itself, with pauses.
  expect(await countCalls(server, 'syncThreadsList')).toBeLessThanOrEqual(calls + 1);
  // Nobody presses 重试 after the rules are gone: the empty message must come from the view's own
  // next attempt.
  await server.control('DELETE', 'rules');
  await expect(page.getByText('当前没有未读的讨论串')).toBeVisible();
});

test('a reply leads to its place in a long thread, which does not blink', async ({ page, server }) => {
  const { rid, _id: tmid } = await server.writeAs('second', '周五去哪里');
  // Each reply is awaited before the next is sent, which fixes their order. 北坡 is the eighth of
  // thirty, so 22 replies come after it.
  for (let number = 1; number <= 30; number++) {
    const message = { rid, tmid, msg: number === 8 ? '北坡' : `建议 ${number}` };
    await server.act('second', 'POST chat.sendMessage', { message });
  }
  await signIn(page);
  await openRoom(page, '周可');
  // The last list is the one opened most recently: the room's at first, the thread's after the
  // click. So the same locator serves for both.
  const reply = page.getByTestId('room-view-messages').last().getByText('北坡', { exact: true });
  await expect(async () => {
    await page.mouse.move(190, 400);
    await page.mouse.wheel(0, -300);
    await expect(reply).toBeInViewport({ timeout: 300 });
  }).toPass();

  // Starts before the click and collects removed nodes whose text contains 北坡. The handle keeps
  // the array alive in the page, so its length can be read later. An entry would mean that the row
  // was taken out, if only for a moment, which is the blink.
  const gone = await page.evaluateHandle(() => {
    const rows: Node[] = [];
    new MutationObserver((changes) => {
      const removed = changes.flatMap(({ removedNodes }) => [...removedNodes]);
      rows.push(...removed.filter(({ textContent }) => textContent?.includes('北坡')));
    }).observe(document.body, { childList: true, subtree: true });
    return rows;
  });
  await reply.click();
  await expect(page.getByTestId('room-view-messages')).toHaveCount(2);
  await expect(reply).toBeInViewport();
  // Time for another list to take its place.
  await page.waitForTimeout(500);
  await expect(reply).toBeInViewport();
  expect(await gone.evaluate((rows) => rows.length)).toBe(0);

  await hold(page, reply, page.getByRole('menuitem').first());
  await choose(page, '回复');
  await sendText(page, '同意');
  // Seventeen word characters after the prefix pick out message rows and pass over ids with
  // further hyphens, such as message-thread-replied-on-.
  const answer = page.getByTestId(/^message-\w{17}$/).filter({ hasText: '同意' });
  await expect(answer.filter({ visible: true })).toContainText('北坡');
});

test('what is written where a quote opens the room a second time stands in the first one too', async ({
  page,
  server,
}) => {
  const { rid, _id } = await server.writeAs('second', '钥匙在第二个抽屉');
  const { _id: tmid } = await server.writeAs('second', '周五去哪里');
  // The link names the quoted message in its msg parameter, while tmid puts the quoting reply into
  // the thread of another message. That makes the way round: room, thread, quote, and the same
  // room again.
  const msg = `[ ](${server.url}/direct/demo?msg=${_id}) 就是这句`;
  await server.act('second', 'POST chat.sendMessage', { message: { rid, tmid, msg } });
  await signIn(page);
  await openRoom(page, '周可');
  const field = page.getByTestId('messagebox-input').last();
  const press = (text: string) =>
    page.getByText(text, { exact: true }).filter({ visible: true }).last().click();
  // Starts in the room and ends in a second copy of it on top. From then on field, which takes the
  // last match, means the copy's field.
  const goAround = async () => {
    await press('就是这句');
    await expect(page.getByTestId('messagebox-input-thread')).toBeInViewport();
    await press('钥匙在第二个抽屉');
    await expect(page.getByTestId('messagebox-input')).toHaveCount(2);
    await expect(field).toBeInViewport();
    // Its list is drawn a moment after its field.
    await expect(page.getByTestId(`message-${_id}`).filter({ visible: true })).toBeInViewport();
  };
  // Leaves the copy first and the thread second, the reverse of goAround. The count is taken
  // before each click, so the wait is for one field fewer, however many are open.
  const goBack = async () => {
    for (const left of ['messagebox-input', 'messagebox-input-thread']) {
      const count = await page.getByTestId(left).count();
      await page.getByTestId('header-back').last().click();
      await expect(page.getByTestId(left)).toHaveCount(count - 1);
    }
  };
  const type = async (text: string) => {
    // Control+End puts the caret behind the text that is already there, so 开头 and then 和结尾 give
    // 开头和结尾.
    await field.click();
    await page.keyboard.press('Control+End');
    await page.keyboard.type(text);
  };

  await type('开头');
  await goAround();
  await expect(field).toHaveValue('开头');
  const question = page.getByTestId(`message-${tmid}`).filter({ visible: true }).getByText('周五去哪里');
  // Not before the screen and its list have come to rest.
  await question.click({ trial: true });
  // The trial click waits until the element stands still and can take a click, but presses
  // nothing. The pause covers a list that moves once more after that.
  await page.waitForTimeout(500);
  await hold(page, question, page.getByRole('menuitem').first());
  await choose(page, '引用');
  await type('和结尾');
  await goBack();
  await expect(field).toHaveValue('开头和结尾');
  await expect(page.getByTestId('messagebox-replying')).toContainText('周五去哪里');

  await goAround();
  await expect(field).toHaveValue('开头和结尾');
  // Sent from the copy; the draft and its quote must then be gone from the first room as well.
  await page.getByTestId('messagebox-send-message').last().click();
  await goBack();
  await expect(field).toHaveValue('');
  await expect(page.getByTestId('messagebox-replying')).toHaveCount(0);
});

test('a thread whose first message is changed, and then deleted, tells its old text nowhere', async ({
  page,
  server,
}) => {
  const { rid, _id: msgId } = await server.writeAs('second', '密码是 1234');
  await server.writeAs('second', '另外');
  await server.act('second', 'POST chat.sendMessage', { message: { rid, msg: '收到', tmid: msgId } });
  const title = (name: string) => page.getByTestId(`room-view-title-${name}`);
  const secret = page.getByText(/密码是/);
  await signIn(page);
  await openRoom(page, '周可');
  // The id contains the thread's title, which is why the same button is looked up as 消息已移除 after
  // the deletion.
  await page.getByTestId('message-thread-replied-on-密码是 1234').click();
  await expect(title('密码是 1234')).toBeVisible();
  // Changed and later deleted while the thread is open, so its title has to follow both times
  // without a reload.
  await server.act('second', 'POST chat.update', { roomId: rid, msgId, text: '密码是 5678' });
  await expect(title('密码是 5678')).toBeVisible();
  await server.act('second', 'POST chat.delete', { roomId: rid, msgId });
  await expect(title('消息已移除')).toBeVisible();
  // The pattern leaves out the number, so neither 1234 nor 5678 may remain. A count takes in
  // hidden elements too, such as the room behind the thread.
  await expect(secret).toHaveCount(0);

  await page.reload();
  await openRoom(page, '周可');
  await page.getByTestId('message-thread-replied-on-消息已移除').click();
  await expect(title('消息已移除')).toBeVisible();
  await expect(page.getByText('收到').last()).toBeVisible();
  // Asked for anew, the server has no such thread.
  await page.waitForTimeout(1000);
  // The second of waiting gives a failed request time to bring up 重试; the removed message must not
  // lead to one.
  await expect(page.getByText('重试')).toHaveCount(0);
  await expect(secret).toHaveCount(0);
});
