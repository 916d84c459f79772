/*
 * Checks that messages and drafts survive what can happen to a page and its storage: reloads, a
 * second page, a lost connection, removed data, closed files and a full disk. `converse` prepares
 * a conversation with a second account and returns `write`, which speaks for that account, and
 * `read`, which gives what the server holds. Comparing `read` with the texts typed finds lost,
 * doubled and swapped messages alike, while `failures` finds those that the page has marked as not
 * sent. Rules that delay the sending keep it under way long enough to be disturbed.
 */
import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { letLoseFiles } from './losingFiles';
import { composer, openRoom, sendText } from './room';
import { signIn } from './signIn';

const call = 'POST chat.sendMessage';

async function converse(server: ChatServer) {
  const rid = await server.findConversation('second');
  // The rooms are opened by the name shown, which is looked up here from the user name.
  const { user } = await server.act<{ user: { name: string } }>('demo', 'GET users.info', {
    username: 'second',
  });
  const write = (msg: string) => server.writeAs('second', msg);
  await write('在吗');
  const read = async () => {
    const params = { roomId: rid, count: 50 };
    const { messages } = await server.act<{ messages: { msg: string }[] }>('demo', 'GET im.history', params);
    // The history comes newest first. Turned round, it can be compared with texts in the order of
    // writing, and `slice(-n)` gives the last n.
    return messages.map(({ msg }) => msg).reverse();
  };
  return { name: user.name, write, read };
}

const failures = (page: Page) => page.getByTestId('message-error').filter({ visible: true });

test('a page opened beside leaves alone what is being sent', async ({ page, server }) => {
  const { name, read } = await converse(server);
  await signIn(page);
  await openRoom(page, name);
  // Keeps the sending busy while the second page starts, finds the waiting texts and might take
  // them up or mark them as failed.
  await server.control('POST', 'rules', { rules: [{ call, delay: 4000 }] });
  const texts = Array.from({ length: 10 }, (_, index) => `第${index + 1}条`);
  for (const text of texts) await sendText(page, text);

  const beside = await page.context().newPage();
  await beside.goto('/');
  await openRoom(beside, name);
  await expect(beside.getByText('第10条', { exact: true })).toBeVisible();
  // A mark that came late would otherwise be missed, as a count of 0 is true from the start.
  await beside.waitForTimeout(1000);
  await expect(failures(beside)).toHaveCount(0);
  // The last ten must be the ten texts in order, so a text sent by both pages would fail here.
  await expect.poll(async () => (await read()).slice(-10), { timeout: 30_000 }).toEqual(texts);
  await expect(failures(page)).toHaveCount(0);
});

test('what a page beside has written goes on when that is closed at once', async ({ page, server }) => {
  const { name, read } = await converse(server);
  await signIn(page);
  await openRoom(page, name);
  const beside = await page.context().newPage();
  await beside.goto('/');
  await openRoom(beside, name);
  // The first attempt hangs for a minute, and `times: 1` lets the next one through. The text can
  // thus arrive soon only if the remaining page takes it over.
  await server.control('POST', 'rules', { rules: [{ call, delay: 60_000, times: 1 }] });
  await sendText(beside, '先写的');
  // Once the text shows here, the first page knows of it. The one written next gets no such time.
  await expect(page.getByText('先写的')).toBeVisible();
  await composer(beside).fill('后写的');
  // Not even stored yet.
  await beside.getByTestId('messagebox-send-message').evaluate((element: HTMLElement) => {
    element.click();
    window.close();
  });
  await beside.close();
  await expect.poll(async () => (await read()).slice(-2)).toEqual(['先写的', '后写的']);
  await expect(failures(page)).toHaveCount(0);
});

test('ten quick messages and a draft get through a reload, a second page and a cut', async ({
  page,
  server,
}) => {
  const { name, read } = await converse(server);
  await signIn(page);
  await openRoom(page, name);
  await server.control('POST', 'rules', { rules: [{ call, delay: 100, times: 20 }] });
  const texts = Array.from({ length: 10 }, (_, index) => `第${index + 1}条`);
  for (const [index, text] of texts.entries()) {
    await sendText(page, text);
    // After the third text the page is reloaded twice, and the remaining seven are written
    // afterwards.
    if (index === 2) {
      // At once: the last one isn't even stored yet. The next one is written before the login has come through.
      await server.control('POST', 'rules', { rules: [{ call: 'method login', delay: 2000 }] });
      await page.reload();
      await openRoom(page, name);
      await page.reload();
      await openRoom(page, name);
    }
    // Not awaited, so the next texts are written while the second page is still loading.
    if (index === 5)
      await page
        .context()
        .newPage()
        .then((beside) => beside.goto('/'));
    // Cuts the open connections after the eighth text, with two still to be written.
    if (index === 7) await server.control('POST', 'sockets', { action: 'close' });
  }
  await expect.poll(async () => (await read()).slice(-10), { timeout: 40_000 }).toEqual(texts);
  await expect(failures(page)).toHaveCount(0);
  await expect(composer(page)).toHaveValue('');

  await composer(page).fill('才写了一半');
  await page.reload();
  await openRoom(page, name);
  await expect(composer(page)).toHaveValue('才写了一半');
});

test('a page left open does not bring back what was typed before another one went on', async ({ page }) => {
  await signIn(page);
  await openRoom(page, '周可');
  await composer(page).fill('先写');
  const beside = await page.context().newPage();
  // The draft may not be stored yet when the second page reads it, so loading is repeated until it
  // is there.
  await expect(async () => {
    await beside.goto('/');
    await openRoom(beside, '周可');
    await expect(composer(beside)).toHaveValue('先写', { timeout: 2000 });
  }).toPass();
  // Puts the cursor behind the text already there, so that typing gives 先写后写.
  await composer(beside).press('End');
  await composer(beside).pressSequentially('后写');
  await beside.waitForTimeout(1000);
  // Leaving the room is the moment at which this page, where only 先写 was typed, could store its
  // older text over the newer one.
  await page.getByTestId('header-back').click();
  await page.waitForTimeout(500);
  await beside.reload();
  await openRoom(beside, '周可');
  await expect(composer(beside)).toHaveValue('先写后写');

  // What is sent from one page doesn't stand in the other, which keeps a text of its own.
  await openRoom(page, '周可');
  await expect(composer(page)).toHaveValue('先写后写');
  await beside.getByTestId('messagebox-send-message').filter({ visible: true }).click();
  await expect(composer(page)).toHaveValue('');
  await composer(page).fill('另一段很长的文字');
  await page.waitForTimeout(1000);
  // Both pages now hold different texts. Sending the one here must clear neither the field of the
  // other page nor what that page has stored.
  await composer(beside).fill('好');
  await beside.waitForTimeout(1000);
  await beside.getByTestId('messagebox-send-message').filter({ visible: true }).click();
  await beside.waitForTimeout(1000);
  await page.getByTestId('header-back').click();
  await openRoom(page, '周可');
  await expect(composer(page)).toHaveValue('另一段很长的文字');
});

test('site data removed under an open page has it begin anew, once, with what was typed', async ({
  page,
  server,
}) => {
  const { name, write } = await converse(server);
  await signIn(page);
  await openRoom(page, name);
  await composer(page).fill('写了一半');
  let loads = 0;
  page.on('load', () => loads++);
  // A DevTools session, which Playwright offers for Chromium alone, can remove the data while the
  // page stays open.
  const browser = await page.context().newCDPSession(page);
  const remove = (storageTypes: string) =>
    browser.send('Storage.clearDataForOrigin', { origin: server.url, storageTypes });
  await remove('all');
  // A new message gives the page something to store, and with it an occasion to notice the loss.
  await write('还在吗');
  // The consent is asked for again, which shows that the page has begun anew.
  await page.getByText('同意并继续').waitFor();
  await signIn(page);
  await openRoom(page, name);
  await expect(composer(page)).toHaveValue('写了一半');

  // The memory of the page stays, as if its browser kept no files at all.
  const before = loads;
  // This time only the files go. The page has already begun anew once, so it must report the
  // trouble and not load again, or it could go on loading without end.
  await remove('file_systems');
  await write('人呢');
  await page.getByTestId('header-back').click();
  await expect(page.getByText('本机无法保存消息')).toBeVisible();
  expect(loads).toBe(before);
});

test('a page whose files are closed under it goes on by itself, each time', async ({ page, server }) => {
  const { name, read, write } = await converse(server);
  const loseFiles = await letLoseFiles(page);
  await signIn(page);
  let loads = 0;
  page.on('load', () => loads++);

  await loseFiles();
  await openRoom(page, name);
  const messages = page.getByTestId('room-view-messages');
  await expect(messages.getByText('在吗')).toBeVisible();
  for (const text of ['在', '刚回来', '你说']) {
    await composer(page).fill(text);
    // The files are closed between typing and sending, so the press itself meets the loss. Each of
    // the three rounds has to recover afresh.
    await loseFiles();
    await page.getByTestId('messagebox-send-message').click();
    await expect(messages.getByText(text, { exact: true })).toBeVisible();
    await expect(composer(page)).toHaveValue('');
    await expect.poll(async () => (await read()).at(-1)).toBe(text);
  }
  // Exactly these four at the end: recovering has neither sent a text twice nor changed the order.
  expect((await read()).slice(-4)).toEqual(['在吗', '在', '刚回来', '你说']);
  await loseFiles();
  await write('那就好');
  await expect(messages.getByText('那就好')).toBeVisible();
  await expect(failures(page)).toHaveCount(0);
  // Counting began after the login, so zero means that the page recovered without a reload.
  expect(loads).toBe(0);
});

test('a full disk is told, and what could not be stored shows once there is room', async ({
  page,
  server,
}) => {
  const { name, write } = await converse(server);
  await signIn(page);
  await openRoom(page, name);
  const origin = server.url;
  const browser = await page.context().newCDPSession(page);
  // A quota of one byte leaves no room for anything more. The same command without a size, as in
  // `makeRoom`, restores the usual quota.
  const fill = () => browser.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 });
  const makeRoom = () => browser.send('Storage.overrideQuotaForOrigin', { origin });
  const messages = page.getByTestId('room-view-messages');
  const reason = '本机无法保存消息，存储空间可能已满';

  await fill();
  // In UTF-8 each of these characters takes three bytes, so the message needs about 90,000.
  await write('长'.repeat(30_000));
  await write('收到了吗');
  await expect(messages.getByText(reason)).toBeVisible();
  await makeRoom();
  // Nobody writes or reloads in between: the page itself has to try again with what it could not
  // store.
  await expect(messages.getByText('收到了吗')).toBeVisible();
  await expect(messages.getByText(reason)).toHaveCount(0);

  // Now the page starts with the disk already full, and has to offer a way on in place of the
  // rooms.
  await fill();
  await page.reload();
  await expect(page.getByText(reason)).toBeVisible();
  await makeRoom();
  await page.getByText('重试').click();
  await openRoom(page, name);
});

test('a browser that keeps nothing for any page says so', async ({ page }) => {
  await page.addInitScript(() => {
    const get = () => {
      throw new DOMException('Denied', 'SecurityError');
    };
    // The getter throws on mere access, before any method is called. An init script runs ahead of
    // the page's own, so the app meets it from its first line.
    Object.defineProperty(window, 'localStorage', { get });
  });
  await page.goto('/');
  await expect(page.getByText('浏览器不允许本站保存消息')).toBeVisible();
  await expect(page.getByText('重试')).toBeVisible();
});

test('a browser that refuses its file system says so', async ({ page }) => {
  await page.addInitScript(() => {
    // Here `localStorage` still works, so the consent comes up as usual and the refusal is told
    // only after it.
    StorageManager.prototype.getDirectory = () => Promise.reject(new Error('Not in a private window'));
  });
  await page.goto('/');
  await page.getByText('同意并继续').click();
  await expect(page.getByText('浏览器不允许本站保存消息')).toBeVisible();
  await expect(page.getByText('重试')).toBeVisible();
});
