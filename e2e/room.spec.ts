/*
 * Drives a chat room in a browser against a test server that writes as other accounts, sends
 * bursts of messages, delays or refuses calls and logs what the client asked for. A test mostly
 * prepares a conversation and its rules on the server, signs in, opens the room and then acts with
 * wheel, finger or keyboard. Results are read from the message rows, from where they are painted,
 * and from the logged calls. The order of steps matters: a rule or a cleared log counts for what
 * comes after it, and a place is measured once the list has had time to settle.
 */
import type { Browser, Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { composer, hold, openRoom, sendText } from './room';
import { signIn, signInElsewhere } from './signIn';

/**
 * The pattern wants at least 17 word characters after the prefix, so marks such as message-pending
 * and message-error and the thread buttons, whose ids contain further hyphens, do not count as
 * messages. The filter leaves out rows that are in the document but not shown.
 */
const messages = (page: Page) =>
  page
    .getByTestId('room-view-messages')
    .getByTestId(/^message-\w{17,}$/)
    .filter({ visible: true });
/**
 * The text may be any part of a row, so a numbered text must not also begin a longer number: "连
 * 60" would find "连 600" as well.
 */
const message = (page: Page, text: string) => messages(page).filter({ hasText: text });

/**
 * Parameters of a GET call are strings here, which is why a count is compared with '50' and not
 * with 50.
 */
const callsOf = async (server: ChatServer, name: string) =>
  (await server.log(name)).map(({ params }) => params as Record<string, any>);

const send = (page: Page) => page.getByTestId('messagebox-send-message').filter({ visible: true }).click();

/** The two accounts, each on a device of its own, in their conversation. */
async function meet(page: Page, browser: Browser) {
  await signIn(page);
  await openRoom(page, '周可');
  // A direct conversation bears the name of the other side, so the two devices open the same one
  // under different names.
  const other = await signInElsewhere(browser, 'second');
  await openRoom(other, '林晓舟');
  return other;
}

/** Where each message stands: as it is painted, not while the list is being laid out. */
const readPlaces = (page: Page) =>
  messages(page).evaluateAll(async (rows) => {
    // A frame callback runs before its frame is laid out and painted; the timeout that it sets
    // runs afterwards, when the places are those on the screen.
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    // The rows were collected before the wait, and the list may have dropped some since. A
    // detached element reports a top of 0, which would pass for a jump.
    return rows
      .filter((row) => row.isConnected)
      .map((row) => [row.getAttribute('data-testid')!, row.getBoundingClientRect().top] as const);
  });

test('a long history is loaded as one scrolls, each message once and none moved', async ({
  page,
  server,
}) => {
  // This message and the 119 filled in make the 120 that the loop below has to see.
  const { rid } = await server.writeAs('bailu', '最新的一条');
  await server.control('POST', 'fill', { rid, count: 119 });
  await signIn(page);
  await openRoom(page, '白鹭');
  await expect(message(page, '最新的一条')).toBeInViewport();
  // Opening asks once, for 50 messages, so the other 70 can come only by scrolling.
  expect(await callsOf(server, 'GET im.history')).toEqual([expect.objectContaining({ count: '50' })]);

  // The first page is drawn and has come to rest.
  await expect(page.getByText('客户说谢谢 119')).toBeVisible();
  await page.waitForTimeout(500);

  const seen = new Set<string>();
  const jumps: number[] = [];
  const step = 300;
  await page.getByTestId('room-view-messages').hover();
  // The set only grows, so a message that never appears keeps the loop going until the test times
  // out.
  while (seen.size < 120) {
    const before = new Map(await readPlaces(page));
    await page.mouse.wheel(0, -step);
    await page.waitForTimeout(80);
    for (const [id, top] of await readPlaces(page)) {
      seen.add(id);
      // A row that was not there before gets -1 and is thereby left out of the comparison below,
      // as are rows that began above the window.
      const from = before.get(id) ?? -1;
      // Scrolling up by 300 moves rows down: from 200 to 500 gives 300, which is fine, while 200
      // to 150 gives -50 and counts as a jump.
      const moved = top - from;
      // At the top it goes less far.
      if (from > 0 && (moved < -2 || moved > step + 2)) jumps.push(moved);
    }
  }
  expect(jumps).toEqual([]);

  await page.getByTestId('header-back').click();
  // Cleared after leaving the room, so that the log tells what the second opening alone asks for.
  await server.control('DELETE', 'log');
  await openRoom(page, '白鹭');
  // Waiting for this call first gives the next check its meaning; before the client has asked for
  // anything, there are no history calls either.
  await expect.poll(() => callsOf(server, 'GET chat.syncMessages')).not.toHaveLength(0);
  expect(await callsOf(server, 'GET im.history')).toHaveLength(0);
});

test('older messages come above the reader, whose place stays also when the unread line moves up', async ({
  page,
  server,
}) => {
  const rid = await server.findConversation('second');
  const burst = { as: 'second', rid, count: 249, over: 6000, text: '未读' };
  await server.control('POST', 'burst', burst);
  await signIn(page);
  await openRoom(page, '周可');
  await expect(message(page, '未读 249')).toBeInViewport();
  // Set once the newest message is in view, so the first load is not held up. Each later page then
  // takes two seconds, time enough to note a row's place before older messages arrive above it.
  const slow = { call: 'GET im.history', delay: 2000, times: 9 };
  await server.control('POST', 'rules', { rules: [slow] });

  const list = page.getByTestId('room-view-messages');
  // The element that scrolls is the first child of the area, not the area itself.
  const readDistanceToTop = () => list.evaluate((area) => area.firstElementChild!.scrollTop);
  await list.hover();
  for (let pages = 0; pages < 2; pages++) {
    let read: readonly [id: string, top: number] | undefined;
    // Repeated until the list stands at its very beginning and some row lies between 300 and 600,
    // far enough from the edges to be still there afterwards.
    await expect(async () => {
      await page.mouse.wheel(0, -5000);
      read = (await readPlaces(page)).find(([, top]) => top > 300 && top < 600);
      expect(read).toBeDefined();
      expect(await readDistanceToTop()).toBe(0);
    }).toPass();
    const [id, before] = read!;
    // The distance leaves 0 when older rows have been put in above and the list has scrolled to
    // make up for them.
    await expect.poll(readDistanceToTop).toBeGreaterThan(0);
    await page.waitForTimeout(300);
    const after = new Map(await readPlaces(page)).get(id)!;
    // The scroll offset may change as much as it likes; what counts is that the row is painted
    // within two pixels of where it was.
    expect(Math.abs(after - before)).toBeLessThan(2);
  }
});

test('a finger that leaves the newest message slowly is not taken back to it', async ({ page, server }) => {
  const { rid } = await server.writeAs('second', '先到的一条');
  await server.control('POST', 'burst', { as: 'second', rid, count: 40, over: 0, text: '序号' });
  await signIn(page);
  await openRoom(page, '周可');
  await expect(message(page, '序号 40')).toBeInViewport();
  // A row well above the end serves as the mark. It has to be drawn at every reading, because a
  // missing box is null.
  const place = async () => (await message(page, '序号 25').boundingBox())!.y;
  const before = await place();
  // Without focus at the start, the later check that the field has lost it would prove nothing.
  await composer(page).focus();
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: 200, y: 300 });
  // Single pixels from 314 to 322, then steps of 20 up to 582. The finger thus travels 282 from
  // its start at 300, of which the list has to follow more than 240.
  for (let y = 314; y < 600; y += y < 322 ? 1 : 20) await touch('touchMove', { x: 200, y });
  // Held still before it is lifted, it doesn't fling.
  await page.waitForTimeout(200);
  await touch('touchEnd');
  await page.waitForTimeout(200);
  const left = await place();
  // The list goes with the finger, but for the first steps, which may still be a press.
  expect(left - before).toBeGreaterThan(240);
  // A phone's keyboard goes with the focus.
  await expect(composer(page)).not.toBeFocused();
  await server.writeAs('second', '后来的一条');
  // Asks that the message be there, not in view: the reader has left the end and must stay where
  // they are when it arrives.
  await expect(message(page, '后来的一条')).toHaveCount(1);
  await page.waitForTimeout(300);
  expect(Math.abs((await place()) - left)).toBeLessThan(2);
});

test('a room stays at its newest message while many come and a long text is written', async ({
  page,
  server,
}) => {
  const rid = await server.findConversation('second');
  await signIn(page);
  await openRoom(page, '周可');
  // Not awaited, so that messages come in during the typing: 70 keys, 40 milliseconds apart, take
  // about 2.8 seconds.
  const burst = server.control('POST', 'burst', { as: 'second', rid, count: 600, over: 3000, text: '连' });
  await composer(page).pressSequentially('字'.repeat(70), { delay: 40 });
  await burst;
  await expect(message(page, '连 600')).toBeInViewport();
});

test('whoever writes just as many messages come stays in the list that they see', async ({
  page,
  server,
}) => {
  const rid = await server.findConversation('second');
  await signIn(page);
  await openRoom(page, '周可');
  // The list is found from one of its rows, so there must be one first.
  await messages(page).last().waitFor();
  await composer(page).fill('我也在');
  // A handle holds on to this very element, where a locator would find whichever list is there
  // later. Only so can the end of the test tell whether it was replaced.
  const list = await messages(page)
    .last()
    .evaluateHandle((row) => row.closest('[data-testid="room-view-messages"] > *')!);
  // Started before the burst and awaited after it, since the height to compare with has to be read
  // before the list grows.
  const writing = list.evaluate(async (element) => {
    const { scrollHeight, clientHeight } = element;
    await new Promise<void>((resolve) => {
      const watcher = new MutationObserver(() => {
        // Waits for growth by four screens: with a list 600 high, the content must be 2400 higher
        // than at the start.
        if (element.scrollHeight - scrollHeight < 4 * clientHeight) return;
        watcher.disconnect();
        resolve();
      });
      watcher.observe(element, { subtree: true, childList: true, attributes: true });
    });
    // Clicked from within the page, right as the growth is noticed. A click sent from the test
    // would arrive a round trip later, perhaps when the messages have stopped coming.
    document.querySelector<HTMLElement>('[data-testid="messagebox-send-message"]')!.click();
  });
  await server.control('POST', 'burst', { as: 'second', rid, count: 250, text: '连' });
  await writing;
  await expect(message(page, '我也在')).toBeInViewport();
  // One that begins anew is empty at first.
  expect(await list.evaluate(({ isConnected }) => isConnected)).toBe(true);
});

test('a long room that goes on behind another screen keeps the reader’s place', async ({ page, server }) => {
  // Triples the time that the test may take.
  test.slow();
  const rid = await server.findConversation('second');
  const burst = { as: 'second', rid, over: 0 };
  await signIn(page);
  await openRoom(page, '周可');
  await server.control('POST', 'burst', { ...burst, count: 1500, text: '长' });
  // So many take their time on a busy machine.
  await expect(message(page, '长 1500')).toBeInViewport({ timeout: 60_000 });
  await page.getByTestId('room-view-messages').hover();
  await expect(async () => {
    await page.mouse.wheel(0, -5000);
    await expect(message(page, '长 1500')).toHaveCount(0, { timeout: 100 });
    // One to three digits and then a space: the first row must be number 999 or lower, so at least
    // 501 messages lie between it and the end.
    expect(await messages(page).first().innerText()).toMatch(/长 \d{1,3}\s/);
  }).toPass({ intervals: [20] });
  // This is the whole test id with its prefix, so it can be looked up below as it stands.
  const [id] = (await readPlaces(page)).find(([, top]) => top > 300)!;
  await page.getByTestId('room-view-search').click();
  // Sent while the search screen covers the room, so the list has to take in 30 messages while it
  // is not shown.
  await server.control('POST', 'burst', { ...burst, count: 30, text: '新' });
  await page.getByTestId('search-message-view-input').waitFor();
  await page.waitForTimeout(1000);
  await page.goBack();
  await expect(page.getByTestId(id)).toBeInViewport();
});

test('a room that one looks into tells its topic, and is loaded anew when pulled down', async ({
  page,
  server,
}) => {
  await signIn(page);
  await page.getByTestId('rooms-list-view-search').click();
  await page.getByTestId('rooms-list-view-search-input').fill('新品内测');
  await page.getByTestId('rooms-list-view-item-新品内测').click();
  await expect(page.getByTestId('room-header-subtitle')).toHaveText('进群需要口令，问罗毅要');

  await expect(messages(page)).toHaveCount(3);
  await server.control('DELETE', 'log');
  await page.getByTestId('room-view-messages').hover();
  // The list is short and already at its top, so this wheel turn acts as pulling it down.
  await page.mouse.wheel(0, -300);
  // Opening the room may still ask for what was missed.
  const daysAsked = async () =>
    (await callsOf(server, 'GET chat.syncMessages')).map((params) =>
      Math.round(
        (Date.now() - Date.parse((params as { lastUpdate: string }).lastUpdate)) / (24 * 3600 * 1000),
      ),
    );
  // Ages are rounded to whole days: a call that catches up on the last minutes gives 0, the one
  // for the reload gives 7. Others may stand beside it.
  await expect.poll(daysAsked).toContain(7);
});

test('a thread of a room that one looks into takes replies once one has joined', async ({ page, server }) => {
  // Created by the second account, so the one that signs in below finds the room without being a
  // member.
  const { channel } = await server.act<{ channel: { _id: string } }>('second', 'POST channels.create', {
    name: '周末骑车',
  });
  const write = async (msg: string, tmid?: string) => {
    const message = { rid: channel._id, msg, tmid };
    const sent = await server.act<{ message: { _id: string } }>('second', 'POST chat.sendMessage', {
      message,
    });
    return sent.message._id;
  };
  // The inner call runs first and returns the id of the question, under which the outer one then
  // files the answer as a thread.
  await write('八点出发', await write('几点出发'));
  await signIn(page);
  await page.getByTestId('rooms-list-view-search').click();
  await page.getByTestId('rooms-list-view-search-input').fill('周末骑车');
  await page.getByTestId('rooms-list-view-item-周末骑车').click();
  await page.getByTestId('message-thread-button-几点出发').click();
  await expect(message(page, '八点出发')).toBeVisible();
  // Checked after the reply is visible, as a thread that is not drawn yet has no composer either.
  await expect(composer(page)).toHaveCount(0);
  await page.getByTestId('room-view-join-button').filter({ visible: true }).click();
  await sendText(page, '我也去');
  await expect(message(page, '我也去')).toBeVisible();
  await expect(page.getByTestId('message-error')).toHaveCount(0);
  await page.getByTestId('header-back').filter({ visible: true }).click();
  // Joining happened in the thread, yet the room behind it must know of it too and offer its
  // composer.
  await expect(composer(page)).toBeVisible();
});

test('the unread line goes with an answer, also when the history comes only after it', async ({
  page,
  server,
}) => {
  await server.writeAs('second', '在吗');
  await signIn(page);
  // Holds the history back for three seconds, so the answer is sent before the unread message is
  // loaded.
  await server.control('POST', 'rules', { rules: [{ call: 'GET im.history', delay: 3000, times: 1 }] });
  await openRoom(page, '周可');
  await sendText(page, '在');
  await expect(message(page, '在吗')).toBeVisible();
  // The line may be missing simply because nothing has been loaded or marked yet, so its absence
  // is checked after the message is there and the room was reported as read.
  await expect.poll(() => callsOf(server, 'POST subscriptions.read')).not.toHaveLength(0);
  await expect(page.getByTestId('room-view-unread')).toHaveCount(0);
});

test('a message shows at once, arrives once, and survives a refusal', async ({ page, browser, server }) => {
  const other = await meet(page, browser);
  // With the call held up for a minute, a message that shows now comes from the client itself and
  // not from the server.
  await server.control('POST', 'rules', { rules: [{ call: 'POST chat.sendMessage', delay: 60_000 }] });
  await sendText(page, '在路上');
  await expect(message(page, '在路上')).toBeVisible();
  await expect(page.getByTestId('message-pending')).toBeVisible();
  await server.control('DELETE', 'rules');
  await expect(page.getByTestId('message-pending')).toBeHidden();
  await expect(message(other, '在路上')).toHaveCount(1);
  // The sender has its own copy and also gets the message from the server; the two must become one
  // row.
  await expect(message(page, '在路上')).toHaveCount(1);

  const refusal = { call: 'POST chat.sendMessage', status: 500, body: { success: false } };
  await server.control('POST', 'rules', { rules: [refusal] });
  await sendText(page, '再来一次');
  await page.getByTestId('message-error').click();
  await page.getByText('重新发送').click();
  await expect(message(other, '再来一次')).toHaveCount(1);
  await expect(page.getByTestId('message-error')).toBeHidden();
  // The last two calls are the refused one and its repetition. The id is made by the client and
  // has to stay the same, so that both stand for one message.
  const [first, second] = (await callsOf(server, 'POST chat.sendMessage')).slice(-2);
  expect(second!.message._id).toBe(first!.message._id);
  expect(first!.message._id).toHaveLength(17);
});

test('what is said in a thread shows there and, if wanted, in the room', async ({
  page,
  browser,
  server,
}) => {
  const other = await meet(page, browser);
  await sendText(page, '周五去哪里');
  const reply = other.getByText('回复', { exact: true });
  await hold(other, message(other, '周五去哪里').getByText('周五去哪里'), reply);
  await reply.click();
  await other.getByTestId('messagebox-send-to-channel').click();
  await sendText(other, '去爬山');
  await expect(message(page, '去爬山')).toBeVisible();
  // The question was sent before, so the last call is the reply.
  const [sent] = (await callsOf(server, 'POST chat.sendMessage')).slice(-1);
  expect(sent!.message).toMatchObject({ tshow: true, tmid: expect.any(String) });

  // After a reload the reply can no longer be shown from what the page held in memory.
  await page.reload();
  await openRoom(page, '周可');
  // In the room, a click on a reply opens its thread, whose title is the text of the first
  // message.
  await message(page, '去爬山').getByText('去爬山').click();
  await expect(page.getByTestId('room-view-title-周五去哪里')).toBeVisible();
  await expect(message(page, '周五去哪里')).toBeVisible();
  await expect(message(page, '去爬山')).toBeVisible();
});

test('a text that was not sent waits in its room', async ({ page }) => {
  // Beside the send button it takes two lines, and one before that comes.
  const text = '还没写完，明天上午再接着写';
  await signIn(page);
  await openRoom(page, '周可');
  const getHeight = () => composer(page).evaluate((field: HTMLElement) => field.offsetHeight);
  // Taken while the field is empty, to compare with once the text has been sent.
  const height = await getHeight();
  await composer(page).fill(text);
  await page.getByTestId('header-back').click();
  await openRoom(page, '苏晴');
  // Drafts belong to a room: the text left in one must not appear in another.
  await expect(composer(page)).toHaveValue('');
  // The draft has to outlast the page, so it cannot live in memory alone.
  await page.reload();
  await openRoom(page, '周可');
  await expect(composer(page)).toHaveValue(text);
  // Nothing left to scroll means that the field has grown to show the whole restored text.
  await expect
    .poll(() => composer(page).evaluate((field) => field.scrollHeight - field.clientHeight))
    .toBe(0);
  await send(page);
  await expect(message(page, text)).toBeVisible();
  expect(await getHeight()).toBe(height);
  // Sending has to remove the stored draft as well, or it would come back here.
  await page.reload();
  await openRoom(page, '周可');
  await expect(composer(page)).toHaveValue('');
});

test('a quote leads back to a message from long ago', async ({ page, server }) => {
  const { rid, _id } = await server.writeAs('second', '钥匙在第二个抽屉');
  // Puts 200 messages between the quoted one and the quote, far more than opening the room loads.
  await server.control('POST', 'burst', { as: 'second', rid, count: 200, over: 0 });
  await server.writeAs('second', `[ ](${server.url}/direct/demo?msg=${_id}) 就是这句`);
  await signIn(page);
  await openRoom(page, '周可');
  // The original is not loaded yet, so the text is found in the quote that stands in the newest
  // message.
  await page.getByText('钥匙在第二个抽屉').filter({ visible: true }).click();
  // Looked up by id, because the quote contains the same text.
  await expect(page.getByTestId(`message-${_id}`)).toBeInViewport();
  await expect(message(page, '就是这句')).not.toBeInViewport();

  await page.getByTestId('nav-jump-to-bottom').click();
  await expect(message(page, '就是这句')).toBeInViewport();
});

test('the way to the newest message ends exactly there, also when more came below meanwhile', async ({
  page,
  server,
}) => {
  const rid = await server.findConversation('second');
  const burst = { as: 'second', rid, over: 0 };
  // Rows that the list has not drawn yet it takes for as high as these.
  await server.control('POST', 'burst', { ...burst, count: 12, text: '高\n高\n高\n高' });
  await server.control('POST', 'burst', { ...burst, count: 20, text: '低' });
  await signIn(page);
  await openRoom(page, '周可');
  await expect(message(page, '低 20')).toBeInViewport();
  const back = page.getByTestId('nav-jump-to-bottom');
  await page.getByTestId('room-view-messages').hover();
  // The button appears once the list is far enough from its end; how many turns that takes is left
  // open.
  await expect(async () => {
    await page.mouse.wheel(0, -500);
    await expect(back).toBeVisible({ timeout: 500 });
  }).toPass();
  // These arrive below while the reader is away, so the end moves before the button is pressed.
  await server.control('POST', 'burst', { ...burst, count: 9, over: 300, text: '新' });
  await page.waitForTimeout(500);
  await back.click();
  await expect(message(page, '新 9')).toBeInViewport();
  // Where a scroll would have come to rest.
  await page.waitForTimeout(1000);
  // A ratio of 1 asks for the whole row, where the check before is content with a part of it. A
  // list that stops a little short passes that one and fails here.
  await expect(message(page, '新 9')).toBeInViewport({ ratio: 1 });
});

test('emojis are written where the cursor stands, and the most used come first', async ({ page, server }) => {
  await signIn(page);
  await openRoom(page, '周可');
  const keyboard = page.getByTestId('messagebox-keyboard-emoji');
  const toggle = page.getByTestId('messagebox-toggle-emoji');
  const pick = (name: string) =>
    page.getByTestId(`reaction-picker-${name}`).filter({ visible: true }).first().tap();
  await composer(page).fill('好的，明天见');
  // Puts the cursor behind the second character, so what is picked has to land before the comma
  // and not at the end.
  for (const key of ['Home', 'ArrowRight', 'ArrowRight']) await composer(page).press(key);
  await toggle.tap();
  await keyboard.getByTestId('reaction-picker-joy').last().hover();
  // Far more than the list is high, so it ends at the last emojis, which must get drawn there.
  await page.mouse.wheel(0, 100_000);
  await expect(keyboard.getByTestId('reaction-picker-footprints')).toBeInViewport();
  await pick('joy');
  await pick('🧩');
  await pick('shoudao');
  await pick('shoudao');
  await page.getByTestId('messagebox-emoji-delete').tap();
  await expect(composer(page)).toHaveValue('好的😂:shoudao:，明天见');

  // Closed and opened again, since the order by use is looked at on a fresh opening. The emoji
  // picked twice has to lead the one picked once.
  await page.keyboard.press('Escape');
  await expect(keyboard).toBeHidden();
  await toggle.tap();
  await expect(keyboard.getByTestId(/^reaction-picker-\w/).first()).toHaveAttribute(
    'data-testid',
    'reaction-picker-shoudao',
  );
  await composer(page).tap();
  await expect(keyboard).toBeHidden();
  // Tapping the field may have moved the cursor, so it is set to the end before typing goes on.
  await composer(page).press('End');
  await page.keyboard.type('！');
  await toggle.tap();
  // Sent with the emoji keyboard open: it has to close and hand the focus back to the field.
  await send(page);
  await expect(keyboard).toBeHidden();
  await expect(composer(page)).toBeFocused();
  await expect
    .poll(async () => (await callsOf(server, 'POST chat.sendMessage')).map(({ message }) => message.msg))
    .toEqual(['好的😂:shoudao:，明天见！']);
});

test('a long room that one joins goes on above and below', async ({ page, server }) => {
  const { channel } = await server.act<{ channel: { _id: string } }>('second', 'POST channels.create', {
    name: '周末跑步',
  });
  const write = (msg: string) =>
    server.act('second', 'POST chat.sendMessage', { message: { rid: channel._id, msg } });
  // Written one after the other, so that the numbers follow the order of sending.
  for (let number = 1; number <= 70; number++) await write(`第${number}圈`);
  await signIn(page);
  await page.getByTestId('rooms-list-view-search').click();
  await page.getByTestId('rooms-list-view-search-input').fill('周末跑步');
  await page.getByTestId('rooms-list-view-item-周末跑步').click();
  await expect(messages(page).last()).toContainText('第70圈');
  // Joined from the preview, when the early rounds may not be loaded yet; scrolling up must still
  // reach the first.
  await page.getByTestId('room-view-join-button').click();
  await composer(page).waitFor();
  await page.getByTestId('room-view-messages').hover();
  await expect(async () => {
    await page.mouse.wheel(0, -2000);
    await expect(messages(page).getByText('第1圈', { exact: true })).toBeVisible({ timeout: 500 });
  }).toPass();
  // At the beginning of the room no sign of loading may be left over.
  await expect(page.getByText(/加载/)).toHaveCount(0);
  // Written while the reader is at the top, so the way down has to lead on from the old messages
  // to one that came just now.
  await write('最后一圈');
  await expect(async () => {
    await page.mouse.wheel(0, 4000);
    await expect(messages(page).getByText('最后一圈')).toBeVisible({ timeout: 500 });
  }).toPass();
});
