/*
 * Covers finding things again: search hits, pinned messages, files and translated texts. Most
 * tests prepare the room through server calls, sign in and then work through the screens. A
 * message carries the same test id in a result list and in its room, so an id read from a hit is
 * looked up again after the jump. Server rules delay or spoil single answers, and fixed pauses are
 * used where something must not happen.
 */
import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { choose } from './room';
import { signIn } from './signIn';

async function openRoom(page: Page, name: string) {
  await page.getByRole('tab', { name: '项目组' }).click();
  await page.getByTestId(`rooms-list-view-item-${name}`).click();
  await page.getByTestId('room-view-messages').waitFor();
}

/**
 * Rooms are matched by the name shown to users, and the room must exist for demo: without a match
 * this throws.
 */
async function findRoom(server: ChatServer, name: string) {
  type Rooms = { update: { rid: string; fname: string }[] };
  const { update } = await server.act<Rooms>('demo', 'GET subscriptions.get', {});
  return update.find(({ fname }) => fname === name)!.rid;
}

/**
 * Exactly 17 word characters after the prefix mark a row of a message. Ids such as message-image
 * or message-attachment, which sit inside rows, do not match.
 */
const listed = (page: Page, view: string) => page.getByTestId(view).getByTestId(/^message-\w{17}$/);
const inRoom = (page: Page, id: string) => page.getByTestId('room-view').getByTestId(id);

/**
 * Runs in the browser through evaluateAll, so it may use nothing but its argument.
 */
const readIds = (rows: (HTMLElement | SVGElement)[]) => rows.map(({ dataset }) => dataset.testid);

async function search(page: Page, text: string) {
  await page.getByTestId('room-view-search').click();
  await page.getByTestId('search-message-view-input').fill(text);
  await page.keyboard.press('Enter');
  // Waits for hits that contain this text, so callers do not pick a row from an earlier or
  // unfinished list.
  await expect(listed(page, 'search-messages-view').first()).toContainText(text);
}

test('a hit opens the room at its message, as often as it is pressed, and the history goes on around it', async ({
  page,
}) => {
  await signIn(page);
  await openRoom(page, '售后与发货');
  // The second round searches for the same text and must jump again to the same place. It also
  // scrolls the other way: up in round 0, down in round 1.
  for (let time = 0; time < 2; time++) {
    await search(page, '写明发货日期');
    const hit = listed(page, 'search-messages-view').nth(3);
    const id = (await hit.getAttribute('data-testid'))!;
    await hit.getByText(/发货日期/).click();
    await expect(inRoom(page, id)).toBeInViewport({ ratio: 1 });

    // Further than what was loaded around it, in one direction or the other.
    const seen = new Set<string | undefined>();
    const rows = page.getByTestId('room-view').getByTestId(/^message-\w{17}$/);
    // Ids are gathered over all attempts, so a row that has scrolled out of the list still counts.
    // With more than 70 the history must have gone on beyond the part first loaded.
    await expect(async () => {
      await page.getByTestId('room-view-messages').hover();
      await page.mouse.wheel(0, time ? 500 : -500);
      const gap = page.getByTestId(time ? 'room-view-load_next_chunk' : 'room-view-load_previous_chunk');
      // The button may vanish between the look and the click. That miss is swallowed, and the next
      // attempt, 50 ms later, looks again.
      if (await gap.isVisible()) await gap.click({ timeout: 1000 }).catch(() => {});
      for (const id of await rows.evaluateAll(readIds)) seen.add(id);
      expect(seen.size).toBeGreaterThan(70);
    }).toPass({ intervals: [50] });
    await expect(inRoom(page, id)).not.toBeInViewport();
  }
});

for (const [when, delay] of [
  ['at once', 0],
  ['late', 5000],
] as const) {
  test(`a message that is here only since a colleague reacted to it stays, and its neighbours come ${when}`, async ({
    page,
    server,
  }) => {
    type History = { messages: { _id: string; msg: string }[] };
    const rid = await findRoom(server, '给新灯起名字');
    await server.control('POST', 'fill', { rid, count: 200 });
    await server.act('second', 'POST chat.sendMessage', { message: { rid, msg: '最新的一条' } });
    const { messages } = await server.act<History>('demo', 'GET groups.history', {
      roomId: rid,
      count: 1000,
    });
    // Anchored at both ends, so only number 100 of the 200 fits. If it stands at index 101, the
    // slice from 100 up to 103 gives it and one neighbour on each side.
    const at = messages.findIndex(({ msg }) => /^这批已经出库 100$/.test(msg));
    const around = messages.slice(at - 1, at + 2).map(({ _id }) => inRoom(page, `message-${_id}`));
    await signIn(page);
    await openRoom(page, '给新灯起名字');
    const reaction = { messageId: messages[at]!._id, emoji: ':thumbsup:', shouldReact: true };
    // The page has loaded the newest part of the room. The reaction brings it this one old message
    // without its neighbours, a lone row with gaps around it.
    await server.act('second', 'POST chat.react', reaction);
    // What arrives is stored in bursts.
    await page.waitForTimeout(1000);
    await search(page, '这批已经出库 100');
    const slow = { call: 'method loadSurroundingMessages', delay, times: 1 };
    await server.control('POST', 'rules', { rules: [slow] });
    await listed(page, 'search-messages-view').getByText('这批已经出库 100').click();
    await expect(around[1]!).toBeInViewport();
    await expect(around[0]!).toBeInViewport();
    // Whatever would lead away begins by itself.
    await page.waitForTimeout(1000);
    // Checked again after the pause: the neighbours may not push the message out when they are
    // filled in, nor may the list jump to its end.
    for (const each of around) await expect(each).toBeInViewport();
  });
}

test('only a whole word is looked for, not the letters that it is composed of', async ({ page, server }) => {
  await signIn(page);
  await openRoom(page, '售后与发货');
  await page.getByTestId('room-view-search').click();
  await page.getByTestId('search-message-view-input').focus();
  const devtools = await page.context().newCDPSession(page);
  // Imitates an input method halfway through a word: the six characters are a composition with the
  // cursor at its end, not yet a finished text.
  await devtools.send('Input.imeSetComposition', { text: "fa'huo", selectionStart: 6, selectionEnd: 6 });
  // Long enough for a search on the unfinished letters to go out. The log would then hold more
  // than the one word expected below.
  await page.waitForTimeout(1500);
  await devtools.send('Input.insertText', { text: '发货' });
  await expect(listed(page, 'search-messages-view').first()).toContainText('发货');
  const asked = (await server.log('GET chat.search')).map(({ params }) => params?.searchText);
  expect(asked).toEqual(['发货']);
});

test('a hit in a thread opens the thread at it', async ({ page }) => {
  await signIn(page);
  await openRoom(page, 'App 开发');
  await search(page, 'refreshLamps');
  const hit = listed(page, 'search-messages-view').first();
  const id = (await hit.getAttribute('data-testid'))!;
  await hit.getByText(/加一行/).click();
  // The follow button tells that the thread was opened and not the room. The way back must
  // nevertheless lead to the room.
  await expect(page.getByTestId('room-view-header-follow')).toBeVisible();
  await expect(page.getByTestId(id).filter({ visible: true })).toBeInViewport();
  await page.getByTestId('header-back').filter({ visible: true }).click();
  await expect(page.getByTestId('room-view-title-App 开发')).toBeVisible();
});

test('pinned messages are listed to the last, also after one was unpinned', async ({ page, server }) => {
  const rid = await findRoom(server, '给新灯起名字');
  // The full stop ends each number: without it, a filter for 名字 1 would also match 名字 10.
  for (let index = 1; index <= 52; index++) {
    const params = { message: { rid, msg: `名字 ${index}。` } };
    type Sent = { message: { _id: string } };
    const { message } = await server.act<Sent>('demo', 'POST chat.sendMessage', params);
    await server.act('demo', 'POST chat.pinMessage', { messageId: message._id });
  }
  await signIn(page);
  await openRoom(page, '给新灯起名字');
  await page.getByTestId('room-header').click();
  await page.getByTestId('room-actions-pinned').click();
  const rows = listed(page, 'pinned-messages-view');
  // Taking one pin away moves the later ones up by a place on the server. A next page counted from
  // the rows loaded before would then skip a message, which the check for 名字 2 would show.
  await rows.filter({ hasText: '名字 52。' }).click({ button: 'right' });
  await page.getByText('取消钉选').click();
  await expect(rows.filter({ hasText: '名字 52。' })).toHaveCount(0);

  // Where the second page begins, and where it ends.
  await expect(async () => {
    await page.getByTestId('pinned-messages-view').hover();
    await page.mouse.wheel(0, 1000);
    await expect(rows.filter({ hasText: '名字 1。' })).toBeInViewport({ timeout: 100 });
  }).toPass({ intervals: [100] });
  await expect(rows.filter({ hasText: '名字 2。' })).toBeInViewport();
});

test('a list that could not be loaded says so, and loads when asked again', async ({ page, server }) => {
  await signIn(page);
  await openRoom(page, '晨雾灯上市');
  await page.getByTestId('room-header').click();
  // The answer claims success but holds no files, and it is given only once, so the retry reaches
  // the real list. The rule is set just before the view opens, so that its first request meets it.
  await server.control('POST', 'rules', {
    rules: [{ call: 'GET groups.files', status: 200, body: {}, times: 1 }],
  });
  await page.getByTestId('room-actions-files').click();
  await page.getByText('重试').click();
  const picture = page.getByTestId('room-files-view').getByTestId('message-image').first();
  await picture.click();
  await expect(page.getByTestId('attachment-view')).toBeVisible();
});

test('a room is translated as long as that is switched on', async ({ page }) => {
  const written = page.getByText('Can we ship them this Thursday?');
  const translated = page.getByText('这周四能发布吗？');
  const openTranslation = async () => {
    await page.getByTestId('room-header').click();
    await page.getByTestId('room-actions-auto-translate').click();
  };
  // Two steps, as openTranslation went through two screens: the room's actions and the translation
  // settings.
  const leave = async () => {
    await page.goBack();
    await page.goBack();
  };
  await signIn(page);
  await openRoom(page, '设计小组');
  await openTranslation();
  await page.getByRole('switch').click();
  await expect(page.getByRole('switch')).toBeChecked();
  await page.getByTestId('auto-translate-view-zh').click();
  await expect(page.getByRole('radio', { checked: true })).toHaveText(/Chinese/);
  await leave();
  // Showing the original concerns this one message and must be reversible while the room's
  // translation stays on.
  await translated.click({ button: 'right' });
  await choose(page, '查看原文');
  await written.click({ button: 'right' });
  await choose(page, '翻译');
  await expect(translated).toBeVisible();

  await openTranslation();
  await page.getByRole('switch').click();
  await expect(page.getByRole('switch')).not.toBeChecked();
  await leave();
  await expect(written).toBeVisible();
  // The reload shows that switching off was stored and not merely applied to the open page.
  await page.reload();
  await openRoom(page, '设计小组');
  await expect(written).toBeVisible();
});
