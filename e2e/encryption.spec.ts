/*
 * Checks end-to-end encryption between browser sessions that share one chat server. Before each
 * test encryption is switched on and a clear group of two is created; most tests then turn on the
 * room's switch through startSecretTalk. What people should see is checked on the screens, and
 * what the server must not learn is checked in its log, which holds the calls with their
 * parameters. For that reason each secret text uses words that do not occur in the room's name or
 * in anything sent on purpose. Rules given to the server delay chosen calls to bring about races.
 */
import type { Browser, Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { choose, composer, sendText, swipe } from './room';
import { signIn, signInElsewhere } from './signIn';

const ROOM = '保密小组';
/**
 * Lists that are in the document but hidden are left out, so a text counts only where the user can
 * see it.
 */
const message = (page: Page, text: string) =>
  page.getByTestId('room-view-messages').filter({ visible: true }).getByText(text, { exact: true });
const row = (page: Page) => page.getByTestId(`rooms-list-view-item-${ROOM}`).filter({ visible: true });

async function openRoom(page: Page) {
  await page.getByRole('tab', { name: '项目组' }).click();
  await row(page).click();
  await composer(page).waitFor();
}

/** Encrypts the room that the page's user opens, once both have their keys. Answers the other one's device. */
async function startSecretTalk(page: Page, browser: Browser) {
  await signIn(page);
  // The second user needs keys before the switch is turned, so that the room's key can be meant
  // for both. The banner is the sign that they exist.
  const other = await signInElsewhere(browser, 'second');
  await other.getByTestId('encryption-banner').waitFor();
  await openRoom(page);
  await page.getByTestId('room-header').filter({ visible: true }).click();
  await page.getByRole('switch', { name: '已加密' }).click();
  await page.goBack();
  return other;
}

// Settings and group exist before anybody signs in, so the pages find them on their first load.
// The group starts out clear, and demo, who creates it, may change its encryption.
test.beforeEach(async ({ server }) => {
  await server.control('POST', 'settings', { E2E_Enable: true });
  await server.act('demo', 'POST groups.create', { name: ROOM, members: ['second'] });
});

test('what two people write stays between them, and opens on another device with the password', async ({
  page,
  browser,
  server,
}) => {
  // Three devices, and keys for two persons.
  test.slow();
  const other = await startSecretTalk(page, browser);
  await sendText(page, '秘密 123');
  await expect(message(page, '秘密 123')).toBeVisible();
  await openRoom(other);
  await expect(message(other, '秘密 123')).toBeVisible();
  await sendText(other, '收到，保密');
  await expect(message(page, '收到，保密')).toBeVisible();

  const log = await server.control<{ call: string; params: unknown }[]>('GET', 'log');
  const sent = log.filter(({ call }) => call === 'POST chat.sendMessage');
  // One message from each person, in clear only as far as the type. toEqual also refuses a third
  // call, or a parameter beside message.
  expect(sent.map(({ params }) => params)).toEqual([
    { message: expect.objectContaining({ t: 'e2e' }) },
    { message: expect.objectContaining({ t: 'e2e' }) },
  ]);
  // The room's name 保密小组 may stand in the log, so 保密 counts only before a closing quote, as it
  // would in "收到，保密". The word 秘密 is not part of the name and is refused everywhere.
  expect(JSON.stringify(log)).not.toMatch(/秘密|保密"/);

  await page.getByTestId('message-encrypted').first().click();
  await page.getByTestId('e2e-how-it-works-view').waitFor();
  await page.getByTestId('modal-close').filter({ visible: true }).click();
  await page.reload();
  await page.getByRole('tab', { name: '项目组' }).click();
  // The preview can be read after a reload although no password was entered: this device has kept
  // its keys.
  await expect(row(page)).toContainText('收到，保密');

  const password = await savePassword(page);
  await expect(page.getByTestId('encryption-banner')).toBeHidden();

  const fresh = await signInElsewhere(browser, 'demo');
  await fresh.getByRole('tab', { name: '项目组' }).click();
  // Without the password the new device has only the placeholder to show. The same row turns
  // readable further down, which proves that the password did it.
  await expect(row(fresh)).toContainText('加密消息');
  await fresh.getByTestId('encryption-banner').click();
  const field = fresh.getByTestId('e2e-enter-your-password-view-password');
  // A wrong password must leave the form usable: the same field is filled again once the alert is
  // closed.
  await field.fill('wrong');
  await fresh.getByTestId('e2e-enter-your-password-view-confirm').click();
  await fresh.getByText('您的加密密码似乎有误').waitFor();
  await fresh.getByText('OK').click();
  await field.fill(password);
  await fresh.keyboard.press('Enter');
  await expect(row(fresh)).toContainText('收到，保密');
  await row(fresh).click();
  await expect(message(fresh, '秘密 123')).toBeVisible();
});

test('a quote shows to both sides, in the room, in a thread and after a reload', async ({
  page,
  browser,
  server,
}) => {
  test.slow();
  const other = await startSecretTalk(page, browser);
  await sendText(page, '周五发布');
  await openRoom(other);

  const act = async (where: Page, text: string, option: string) => {
    // A text can stand in the list more than once when it has been quoted; the last match is the
    // one acted on.
    await message(where, text).last().click({ button: 'right' });
    await choose(where, option);
  };
  const quote = (where: Page, text: string) =>
    where.getByTestId('message-attachment').filter({ visible: true, hasText: text });

  await act(other, '周五发布', '引用');
  await sendText(other, '改到周六吧');
  for (const each of [page, other]) {
    await expect(message(each, '改到周六吧')).toBeVisible();
    await expect(quote(each, '周五发布')).toContainText('引用：');
  }

  // This answer goes into a thread, which the other side opens by pressing it. There the quote
  // inside the thread's first message must be readable too.
  await act(page, '改到周六吧', '回复');
  await sendText(page, '好的');
  await message(other, '好的').click();
  await expect(quote(other, '周五发布')).toBeVisible();
  await act(other, '好的', '引用');
  await sendText(other, '那就这样');
  await expect(quote(other, '好的')).toBeVisible();

  // After the reload the quotes have to be built again from what is stored or fetched, not from
  // what the page held in memory.
  await page.reload();
  await openRoom(page);
  await expect(quote(page, '周五发布')).toBeVisible();
  await message(page, '那就这样').click();
  await expect(quote(page, '好的')).toBeVisible();
  // Covers the quoted text as well as the answer: 周五 would betray the quote, 周六 the message that
  // carries it.
  expect(JSON.stringify(await server.log())).not.toMatch(/周五|周六/);
});

test('a room that was hidden and found again stays encrypted', async ({ page, browser, server }) => {
  await startSecretTalk(page, browser);
  await sendText(page, '秘密一');
  // The message must have reached the server before the room is hidden, and the count of 1 is what
  // the later 2 builds on.
  await expect.poll(() => server.log('POST chat.sendMessage')).toHaveLength(1);
  await page.goBack();
  await swipe(page, row(page), -240);
  await expect(row(page)).toBeHidden();

  // Hidden rooms are missing from the list, so the room is reached through the search. The next
  // message shows whether the app still knows it as encrypted.
  await page.getByTestId('rooms-list-view-search').click();
  await page.getByTestId('rooms-list-view-search-input').fill(ROOM);
  await row(page).click();
  await sendText(page, '秘密二');
  await expect.poll(() => server.log('POST chat.sendMessage')).toHaveLength(2);
  await expect(message(page, '秘密二')).toBeVisible();
  expect(JSON.stringify(await server.log())).not.toContain('秘密');
});

/** How the page's user opens the keys on another device. */
async function savePassword(page: Page) {
  await page.getByTestId('encryption-banner').click();
  const shown = page.getByTestId('e2e-save-password-view-password');
  // toHaveText tries again until a text with a hyphen is there, whereas innerText reads only once
  // and could catch the field before the password is in it.
  await expect(shown).toHaveText(/-/);
  const password = await shown.innerText();
  await page.getByTestId('e2e-save-password-view-saved-password').click();
  return password;
}

test('after a reload no room moves under the finger, however late the server speaks of the keys', async ({
  page,
  browser,
  server,
}) => {
  test.slow();
  await signIn(page);
  await page.getByTestId('encryption-banner').waitFor();
  const fresh = await signInElsewhere(browser, 'demo');
  await fresh.getByTestId('encryption-banner').waitFor();
  // Both kinds of banner are covered: the first device is asked to save its password, the second
  // to enter it.
  for (const [each, asks] of [
    [page, '保存'],
    [fresh, '输入'],
  ] as const) {
    // Used up by a single call, so each round has to set the rule again before its reload.
    const slow = { call: 'GET e2e.fetchMyKeys', delay: 1000, times: 1 };
    await server.control('POST', 'rules', { rules: [slow] });
    // An init script runs before the page's own scripts, so the first room's position is sampled
    // on each frame from its first appearance. A row pushed down from 100 to 148 leaves two
    // entries in the set, one that stays put leaves one.
    await each.addInitScript(() => {
      const places = new Set<number>();
      Object.assign(globalThis, { places });
      const look = () => {
        const first = document.querySelector('[data-testid^="rooms-list-view-item-"]');
        if (first) places.add(first.getBoundingClientRect().top);
        requestAnimationFrame(look);
      };
      look();
    });
    // Waiting begins before the reload, because an answer that comes in earlier would be missed.
    const answer = each.waitForResponse(/e2e.fetchMyKeys/);
    await each.reload();
    await answer;
    // Leaves time for the late answer to change the layout before the positions are counted.
    await each.waitForTimeout(500);
    await expect(each.getByTestId('encryption-banner')).toContainText(asks);
    expect(
      await each.evaluate(() => [...(globalThis as unknown as { places: Set<number> }).places]),
    ).toHaveLength(1);
  }
});

test('a command or caption leaves an encrypted room only when the user agrees', async ({
  page,
  browser,
  server,
}) => {
  await startSecretTalk(page, browser);
  // Reads the whole log and not just the sent messages, so a lookup made while typing counts as a
  // leak too.
  const expectSilence = async () => expect(JSON.stringify(await server.log())).not.toContain('机密');
  // This one is not held back by a question as /pic is below: it appears in the room as an
  // ordinary message, and its text must stay out of the log.
  await sendText(page, '/t 机密');
  await expect(message(page, '/t 机密')).toBeVisible();
  // Key by key, with pauses, so that suggestions get the chance to ask the server. The text is
  // removed unsent, and expectSilence below covers what was asked meanwhile.
  await composer(page).pressSequentially('@周可，机密', { delay: 120 });
  await composer(page).fill('');
  await composer(page).pressSequentially('/pic 机密', { delay: 120 });
  await page.getByTestId('messagebox-send-message').filter({ visible: true }).click();
  await page.getByText('命令不会加密').waitFor();
  await expect(composer(page)).toHaveValue('/pic 机密');
  await expectSilence();
  await page.getByText('取消', { exact: true }).click();
  // Neither the question nor its refusal may cost the user the text.
  await expect(composer(page)).toHaveValue('/pic 机密');

  await sendText(page, '/topic 机密');
  await page.getByText('命令不会加密').waitFor();
  await expectSilence();
  // From here on 机密 has gone out with the user's consent and may stand in the log. The caption
  // below therefore uses another word, 合同.
  await page.getByRole('button', { name: '发送', exact: true }).last().click();
  await expect(composer(page)).toHaveValue('');
  await expect.poll(() => server.log('POST commands.run')).toHaveLength(1);

  await page.getByTestId('messagebox-actions').click();
  // The listener comes before the click that opens the chooser; the event would otherwise be over
  // before anyone waits for it.
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('messagebox-attach-library').click();
  await (await chooser).setFiles({ name: '1.png', mimeType: 'image/png', buffer: Buffer.from('') });
  await page.getByTestId('share-view-caption').fill('合同');
  await page.getByTestId('share-view').getByTestId('messagebox-send-message').click();
  await page.getByText('附件和说明不会加密').waitFor();
  await page.getByText('取消', { exact: true }).click();
  await expect(page.getByTestId('share-view-caption')).toHaveValue('合同');
  expect(JSON.stringify(await server.log())).not.toContain('合同');
});

test('nothing is told in clear to a room that was encrypted while the page was away', async ({
  page,
  server,
}) => {
  const writeCaption = async () => {
    await page.getByTestId('messagebox-actions').click();
    const chooser = page.waitForEvent('filechooser');
    await page.getByTestId('messagebox-attach-library').click();
    await (await chooser).setFiles({ name: '1.png', mimeType: 'image/png', buffer: Buffer.from('') });
    await page.getByTestId('share-view-caption').fill('机密');
    await page.getByTestId('share-view').getByTestId('messagebox-send-message').click();
  };
  const refuse = async () => {
    await page.getByText('附件和说明不会加密').waitFor();
    await page.getByText('取消', { exact: true }).click();
  };
  await signIn(page);
  await openRoom(page);
  // Offline, the upload fails and leaves an entry that can be retried, written while the room was
  // still clear. Its caption has not reached the server either, which the last check relies on.
  await page.context().setOffline(true);
  await writeCaption();
  const failed = page.getByTestId('room-upload-retry');
  await failed.waitFor();
  await page.context().setOffline(false);
  // The network is back but the sockets stay down, so the page is not told live that the room is
  // encrypted in the next step.
  await server.control('POST', 'sockets', { action: 'down' });
  const { update } = await server.act<{ update: { rid: string; name: string }[] }>(
    'demo',
    'GET subscriptions.get',
  );
  const { rid } = update.find(({ name }) => name === ROOM)!;
  await server.act('demo', 'method saveRoomSettings', [rid, { encrypted: true }]);
  // Held until the end: what the page has stored is all that it knows.
  const lists = ['GET subscriptions.get', 'GET rooms.get'].map((call) => ({ call, delay: 60_000, times: 9 }));
  await server.control('POST', 'rules', { rules: lists });
  await server.control('POST', 'sockets', { action: 'restore' });
  await page.reload();
  await openRoom(page);

  await composer(page).pressSequentially('/pic 机密', { delay: 120 });
  // The two lists are held back, so the page has to ask about this room by itself. Seeing that
  // call proves that it did so before the command was cleared.
  await expect.poll(() => server.log('GET rooms.info')).not.toHaveLength(0);
  await composer(page).fill('');
  await writeCaption();
  await refuse();
  await page.goBack();
  // The upload from before the change must raise the question as well: a retry may not rely on the
  // room having been clear when the caption was written.
  await failed.click();
  await refuse();
  expect(JSON.stringify(await server.log())).not.toContain('机密');
});

test('a caption for a clear room goes out once, however slowly the server says that nothing is secret there', async ({
  page,
  server,
}) => {
  // The first visit lets the page store the room, so that it can be opened after the reload while
  // both lists are held back.
  await signIn(page);
  await openRoom(page);
  const lists = ['GET subscriptions.get', 'GET rooms.get'].map((call) => ({ call, delay: 60_000, times: 9 }));
  await server.control('POST', 'rules', { rules: [...lists, { call: 'GET rooms.info', delay: 3000 }] });
  await page.reload();
  await openRoom(page);
  await page.getByTestId('messagebox-actions').click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('messagebox-attach-library').click();
  await (await chooser).setFiles({ name: '1.png', mimeType: 'image/png', buffer: Buffer.from('') });
  await page.getByTestId('share-view-caption').fill('公开');
  const button = page.getByTestId('share-view').getByTestId('messagebox-send-message');
  // Measured before the first press, because the button may be gone or disabled later. The second
  // press goes to the bare coordinates, as a locator would wait for a button that can be pressed.
  const { x, y } = (await button.boundingBox())!;
  await button.click();
  // Later than a press that is taken for a double one.
  await page.waitForTimeout(1200);
  // Falls about 1200 ms into an answer that takes 3000, so the first sending is still waiting. It
  // must not start another.
  await page.mouse.click(x + 10, y + 10);
  await expect(page.getByTestId('share-view')).toBeHidden();
  await expect(composer(page)).toBeVisible();
  await expect
    .poll(async () => (await server.log()).filter(({ call }) => call.startsWith('POST rooms.upload')))
    .toHaveLength(1);
});

test('a message that lacks the password leads to it, and goes out then', async ({
  page,
  browser,
  server,
}) => {
  await startSecretTalk(page, browser);
  await sendText(page, '第一条');
  await expect(message(page, '第一条')).toBeVisible();
  await page.goBack();
  // The password is fetched on the first device, and only after this does the new one sign in,
  // where it is still missing.
  const password = await savePassword(page);

  const fresh = await signInElsewhere(browser, 'demo');
  await fresh.getByTestId('encryption-banner').waitFor();
  await openRoom(fresh);
  await sendText(fresh, '机密一');
  const notice = fresh.getByTestId('room-unencrypted');
  await expect(notice).toContainText('请先输入加密密码');
  await sendText(fresh, '机密二');
  // Both messages are kept as failed instead of going out in clear. Nobody presses retry below:
  // entering the password alone must send them.
  await expect(fresh.getByTestId('message-error')).toHaveCount(2);
  await notice.click();
  await fresh.getByTestId('e2e-enter-your-password-view-password').fill(password);
  await fresh.keyboard.press('Enter');
  await expect(notice).toBeHidden();
  await openRoom(page);
  await expect(message(page, '机密一')).toBeVisible();
  await expect(message(page, '机密二')).toBeVisible();
  expect(JSON.stringify(await server.log())).not.toContain('机密');
});

test('a message that lacks the room’s key goes out once somebody hands it over', async ({
  page,
  browser,
  server,
}) => {
  await signIn(page);
  await openRoom(page);
  await page.getByTestId('room-header').filter({ visible: true }).click();
  await page.getByRole('switch', { name: '已加密' }).click();
  await page.goBack();
  await sendText(page, '第一条');
  await expect(message(page, '第一条')).toBeVisible();
  // The page is left next, and leaving before the call has arrived could lose the message.
  await expect.poll(() => server.log('POST chat.sendMessage')).toHaveLength(1);
  // Takes the only device that holds the room's key away. The second user had no keys when the
  // room was encrypted, so now nobody can hand the key over.
  await page.goto('about:blank');

  const other = await signInElsewhere(browser, 'second');
  await other.getByTestId('encryption-banner').waitFor();
  await openRoom(other);
  await sendText(other, '机密');
  await expect(other.getByTestId('room-unencrypted')).toContainText('还没有收到此聊天的密钥');
  await page.goto('/');
  // Coming back is enough, no press is needed. The timeout is longer because the first device has
  // to load, notice the missing key and pass it on.
  await expect(other.getByTestId('room-unencrypted')).toBeHidden({ timeout: 30_000 });
  await openRoom(page);
  await expect(message(page, '机密')).toBeVisible();
});
