/*
 * Drives sharing from another app into the chat app, from the posted form to the message on the
 * server. A test signs in, posts a form to /share as a browser would, and then chooses a room and
 * sends in the window that opens. Rooms are made over the server's API, and their history is read
 * there as well, so a test can tell what really arrived from what the page shows. Control rules
 * make chosen calls fail or lag. The last two tests follow what was handed over but never sent.
 */
import type { Page } from '@playwright/test';

import { startServer } from '../server';
import { type Call, chatServer, type ChatServer, expect, test } from './fixtures';
import { signIn, signInElsewhere, typePassword } from './signIn';
import { findFiles } from './storedFiles';

const ROOM = '收件箱';

type Message = { msg: string; file?: { name: string }; u: { username: string } };

async function createRoom(server: ChatServer) {
  const { group } = await server.act<{ group: { _id: string } }>('demo', 'POST groups.create', {
    name: ROOM,
  });
  const read = async () => {
    const { messages } = await server.act<{ messages: Message[] }>('demo', 'GET groups.history', {
      roomId: group._id,
    });
    return messages;
  };
  return { rid: group._id, read };
}

/** What a browser does with things that another app shares: it brings them as a form. A text is its own title here. */
async function share(page: Page, { text, files = {} }: { text?: string; files?: Record<string, string> }) {
  // Only an active worker gets to see the posted form; sent any earlier, it would go straight to
  // the server. A navigation is matched by its address, so the present page need not be controlled
  // by the worker.
  await page.waitForFunction(async () => {
    const registration = await navigator.serviceWorker.getRegistration('/share');
    return registration?.active?.state === 'activated';
  });
  await page.evaluate(
    ({ text, files }) => {
      const form = document.createElement('form');
      Object.assign(form, { method: 'post', action: '/share', enctype: 'multipart/form-data' });
      // Properties are set in the order given, so type has to come first: an input that is still a
      // text field strips line breaks from its value and ignores files.
      const add = (field: object) => form.append(Object.assign(document.createElement('input'), field));
      for (const name of text ? ['title', 'text'] : []) add({ type: 'hidden', name, value: text });
      // A file input takes only a FileList, which scripts can't construct directly; a DataTransfer
      // hands one out.
      const chosen = new DataTransfer();
      for (const [name, content] of Object.entries(files)) chosen.items.add(new File([content], name));
      add({ type: 'file', name: 'files', multiple: true, files: chosen.files });
      // A form outside the document isn't submitted. The submit starts a navigation, so callers
      // wait for something in the new window.
      document.body.append(form);
      form.submit();
    },
    { text, files },
  );
}

/** The app's own list. */
const row = (page: Page) => page.getByTestId(`rooms-list-view-item-${ROOM}`).filter({ visible: true });

/** The window knows the rooms that the app has stored. */
async function signInToRoom(page: Page) {
  await signIn(page);
  await page.getByRole('tab', { name: '项目组' }).click();
  await row(page).waitFor();
}

const item = (page: Page) => page.getByTestId(`share-extension-item-${ROOM}`);

test('a text that another app shares stands once in the chosen room, and a refusal says why', async ({
  page,
  server,
}) => {
  const { read } = await createRoom(server);
  await signInToRoom(page);
  await share(page, { text: 'hello\n你好' });
  await expect(page.getByRole('heading', { name: '聊天' })).toBeInViewport();
  await item(page).click();
  // Title and text came with the same words, yet they stand here once, followed by a line break.
  await expect(page.getByTestId('share-view-text')).toHaveValue('hello\n你好\n');
  const body = { success: false, errorType: 'error-not-allowed', error: 'Not allowed [error-not-allowed]' };
  const call = 'POST chat.sendMessage';
  // Only the first send is refused, so the second one below goes through under the same rules.
  await server.control('POST', 'rules', { rules: [{ call, times: 1, status: 400, body }] });
  await page.getByTestId('share-view-send').click();
  const notice = page.getByRole('alert');
  await expect(notice).toContainText('不允许');
  await notice.getByText('OK', { exact: true }).click();
  await page.goBack();
  await item(page).click();
  await page.getByTestId('share-view-send').click();

  await page.getByRole('tab', { name: '项目组' }).click();
  await row(page).click();
  const messages = page.getByTestId('room-view-messages').filter({ visible: true });
  await expect(messages.getByText('hello')).toHaveCount(1);
  // The array has to match in length too: the refused try left no message, and the line break at
  // the end of the field isn't part of what was sent.
  expect((await read()).filter(({ msg }) => msg.includes('hello'))).toMatchObject([{ msg: 'hello\n你好' }]);
});

test('a text for an encrypted room waits for the encryption password, and the window says so', async ({
  page,
  browser,
  server,
}) => {
  await server.control('POST', 'settings', { E2E_Enable: true });
  const { rid } = await createRoom(server);
  await server.act('demo', 'method saveRoomSettings', [rid, { encrypted: true }]);
  const first = await signInElsewhere(browser, 'demo');
  await first.getByTestId('encryption-banner').click();
  const shown = first.getByTestId('e2e-save-password-view-password');
  // innerText doesn't wait for content, so the dash in the password is awaited first.
  await expect(shown).toHaveText(/-/);
  const password = await shown.innerText();

  await signInToRoom(page);
  await page.getByTestId('encryption-banner').waitFor();
  // This page shares its storage with the share window. The password is entered here while that
  // window stays open with its text, so the later send needs neither a new share nor a reload.
  const app = await page.context().newPage();
  await share(page, { text: '秘密' });
  await item(page).click();
  await page.getByTestId('share-view-send').click();
  const notice = page.getByRole('dialog');
  await expect(notice).toContainText('输入您的加密密码');
  await notice.getByText('OK', { exact: true }).click();

  await app.goto('/');
  await app.getByTestId('encryption-banner').click();
  await app.getByTestId('e2e-enter-your-password-view-password').fill(password);
  await app.keyboard.press('Enter');
  await expect(app.getByTestId('encryption-banner')).toBeHidden();
  await page.getByTestId('share-view-send').click();
  await page.getByTestId('room-list-view').waitFor();
});

test('of three shared files the one that failed stays in the window, and goes alone at the next try', async ({
  page,
  server,
}) => {
  const { rid, read } = await createRoom(server);
  await signInToRoom(page);
  await server.control('POST', 'rules', { rules: [{ call: `POST rooms.upload/${rid}`, status: 500 }] });
  // These names suffer if something decodes them once too often: 100%.pdf holds no valid escape,
  // and a%20b.txt would become "a b.txt". They also stand in sorted order, as arrived() returns
  // them.
  const names = ['100%.pdf', 'a%20b.txt', 'c.bin'];
  await share(page, { files: Object.fromEntries(names.map((name) => [name, `of ${name}`])) });
  await item(page).click();
  const send = page.getByTestId('share-view').getByTestId('messagebox-send-message');
  await send.click();

  const arrived = async () => (await read()).flatMap(({ file }) => file?.name ?? []).sort();
  await expect.poll(arrived).toHaveLength(2);
  const sent = await arrived();
  // The test doesn't fix which upload meets the rule, so it works out the missing name from the
  // two that arrived.
  const left = names.find((name) => !sent.includes(name))!;
  const notice = page.getByRole('dialog');
  await expect(notice).toContainText('上传错误');
  await expect(notice).toContainText(left);
  await notice.getByText('OK', { exact: true }).click();
  await expect(page.getByTestId('share-view-card')).toContainText(left);
  await send.click();
  await page.getByTestId('room-list-view').waitFor();
  // A second try with all three files would give five names here, two from the first round and
  // three from the second.
  expect(await arrived()).toEqual(names);
});

test('the window sends as the user of the chosen server, and no login reaches another one', async ({
  page,
  server,
}) => {
  const running = await startServer({ control: true });
  const other = chatServer(running.url);
  // A login shows in a call as a header or as the resume parameter. Calls with neither give
  // undefined, which the filter drops.
  const tokensOf = (log: Call[]) =>
    new Set(log.flatMap(({ headers, params }) => [headers['x-auth-token'], params?.resume]).filter(Boolean));
  try {
    // Builds for either server, on the same storage.
    await page.route('**/index-*.js', async (route) => {
      const response = await route.fetch();
      // $& stands for the text that was found, so each place becomes
      // (localStorage.chatServer||window.location.origin): the page's own server until an address
      // is stored, the other one from the next load on.
      const body = (await response.text()).replaceAll(
        'window.location.origin',
        '(localStorage.chatServer||$&)',
      );
      await route.fulfill({ response, body });
    });
    const { read } = await createRoom(server);
    await signInToRoom(page);
    await page.evaluate((address) => (localStorage.chatServer = address), other.url);
    await page.goto('/');
    await page.getByText('Halvora号登录').click();
    await typePassword(page, 'second');
    await page
      .getByTestId(/^rooms-list-view-item-/)
      .first()
      .waitFor();
    const ownTokens = tokensOf(await server.log());
    const otherTokens = tokensOf(await other.log());

    // The second one is current, and takes its time to log the window in.
    await other.control('POST', 'rules', { rules: [{ call: 'POST login', delay: 3000 }] });
    await share(page, { text: '给第一个服务器' });
    await page.getByTestId(`rooms-list-header-server-${other.url}`).click();
    await page.getByTestId(`rooms-list-header-server-${server.url}`).click();
    await item(page).click();
    await page.getByTestId('share-view-send').click();
    await page.getByTestId('room-list-view').waitFor();
    // The delayed login should be over before the logs are read, or a token that went astray with
    // it would be missed.
    await page.waitForTimeout(3000);

    expect((await read())[0]).toMatchObject({ msg: '给第一个服务器', u: { username: 'demo' } });
    for (const token of ownTokens) expect(JSON.stringify(await other.log())).not.toContain(token);
    for (const token of otherTokens) expect(JSON.stringify(await server.log())).not.toContain(token);
    // With an empty set, its loop above would check nothing.
    expect(Math.min(ownTokens.size, otherTokens.size)).toBeGreaterThan(0);
  } finally {
    await running.stop();
  }
});

test('what was handed over and not sent goes with a logout: its address shows the next person nothing', async ({
  page,
}) => {
  await signIn(page);
  await share(page, { files: { '工资.txt': '只给我' } });
  await page.getByTestId('share-list-view').waitFor();
  // The address leads back to this share, so it is tried again once another account is logged in.
  const address = page.url();
  await page.goto('/');
  await page.getByTestId('rooms-list-view-sidebar').click();
  await page.getByTestId('sidebar-logout').click();
  await page.getByRole('dialog').getByRole('button', { name: '退出登录' }).click();
  await page.getByText('Halvora号登录').click();
  await typePassword(page, 'second');
  await page.getByTestId('room-list-view').waitFor();
  await page.goto(address);
  await page.getByTestId('room-list-view').waitFor();
});

test('what a window left behind that was closed without a word is gone a day later', async ({ page }) => {
  await signIn(page);
  await share(page, { text: '只给我', files: { '工资.txt': '只给我' } });
  await page.getByTestId('share-list-view').waitFor();
  expect(await findFiles(page)).toHaveLength(2);
  // 25 hours are 90,000,000 ms, just past the day. Only the time that the page reads is fixed; its
  // timers run on, so the app can still start.
  await page.clock.setFixedTime(Date.now() + 25 * 3_600_000);
  await page.goto('/');
  // The clearing comes with a start of the app and may end after the page has loaded, hence the
  // poll.
  await expect.poll(() => findFiles(page)).toEqual([]);
});
