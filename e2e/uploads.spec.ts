/*
 * Sends files through the share view and follows what becomes of them: broken off by a reload,
 * cancelled, refused, too large, or opened again from the message. Each test begins with converse,
 * which prepares a room with a thread and names the upload call, so that a rule can delay or spoil
 * its answer. chooseFile and sendFile do the picking, and uploads finds the rows of files that are
 * under way or have failed. What arrived is read from the page or asked of the server.
 */
import type { Page } from '@playwright/test';

import { pictures } from '../server/seeds/pictures';
import { type ChatServer, expect, test } from './fixtures';
import { rest } from './readersView';
import { attach, openRoom } from './room';
import { signIn } from './signIn';

type Sent = { message: { _id: string } };

/**
 * The percent sign is not followed by two hex digits, and decodeURIComponent throws on such a
 * name. A step that decodes it needlessly would thus fail here.
 */
const NAME = '100%.bin';

/** A conversation with a message that was answered in a thread. */
async function converse(server: ChatServer) {
  const rid = await server.findConversation('second');
  const write = async (msg: string, tmid?: string) =>
    (await server.act<Sent>('second', 'POST chat.sendMessage', { message: { rid, msg, tmid } })).message._id;
  const tmid = await write('会议材料');
  await write('请放在这里', tmid);
  const { user } = await server.act<{ user: { name: string } }>('demo', 'GET users.info', {
    username: 'second',
  });
  // The messages are written by second and the page belongs to demo, so other is the name under
  // which demo finds the conversation. The room's id is part of call, which ties rules and log
  // lookups to uploads into this room.
  return { rid, tmid, other: user.name, call: `POST rooms.upload/${rid}` };
}

const BINARY = { name: NAME, mimeType: 'application/octet-stream' };

/**
 * Stops short of sending and returns the button, so that a test can decide how to press it. It is
 * sought inside the share view because the room's message box has a button with the same id.
 */
async function chooseFile(page: Page, caption: string, size = 5000, kind = BINARY) {
  await attach(page, 'library', { ...kind, buffer: Buffer.alloc(size, 'a') });
  await page.getByTestId('share-view-caption').fill(caption);
  return page.getByTestId('share-view').getByTestId('messagebox-send-message');
}

const sendFile = async (...args: Parameters<typeof chooseFile>) => (await chooseFile(...args)).click();

/**
 * Rows on hidden screens are left out, so the counts refer to what the user sees.
 */
const uploads = (page: Page) => page.getByTestId('room-upload').filter({ visible: true });

test('an upload that a reload broke off goes to its thread when tried again', async ({ page, server }) => {
  const { tmid, other, call } = await converse(server);
  // Holds the first attempt for a minute, long enough for the reload to cut it off; times: 1
  // leaves the retry without delay.
  await server.control('POST', 'rules', { rules: [{ call, delay: 60_000, times: 1 }] });
  await signIn(page);
  await openRoom(page, other);
  await page.getByTestId(`message-thread-button-会议材料`).click();
  await sendFile(page, '第三季度');
  await expect(uploads(page)).toContainText(NAME);

  await page.reload();
  await openRoom(page, other);
  await expect(uploads(page)).toContainText('上传错误');
  await page.getByTestId('room-upload-retry').click();
  // The thread's id is the point here: the retry is pressed in the room, yet the file must go to
  // the thread in which it was chosen.
  const sent = expect.objectContaining({
    tmid,
    attachments: [expect.objectContaining({ title: NAME, description: '第三季度' })],
  });
  // The server's list of the thread is asked again and again, since the upload ends in its own
  // time.
  await expect(async () => {
    const thread = await server.act<{ result: object[] }>('second', 'method getThreadMessages', [{ tmid }]);
    expect(thread.result).toContainEqual(sent);
  }).toPass();
  await expect(uploads(page)).toHaveCount(0);
  // The room only names it.
  await expect(page.getByTestId('room-view-messages').getByText('第三季度', { exact: true })).toBeVisible();
});

test('a file that its page had no time to store can be sent after the reload', async ({ page, server }) => {
  const { other, call } = await converse(server);
  await signIn(page);
  await openRoom(page, other);
  const button = await chooseFile(page, '刚刚好');
  // Both steps run in one go inside the page, so no asynchronous storing can finish between click
  // and reload. Two separate Playwright calls would leave time for that.
  await button.evaluate((element: HTMLElement) => {
    element.click();
    window.location.reload();
  });
  await openRoom(page, other);
  await expect(uploads(page)).toContainText('上传错误');
  await page.getByTestId('room-upload-retry').click();
  await expect(page.getByText('刚刚好')).toHaveCount(1);
  await expect(uploads(page)).toHaveCount(0);
  // One upload call in total: the retry is logged once, and the attempt that the reload cut short
  // adds no second.
  expect(await server.log(call)).toHaveLength(1);
});

test('a page beside sees an upload go on, and fail only when its own page closes', async ({
  page,
  server,
}) => {
  const { other, call } = await converse(server);
  await server.control('POST', 'rules', { rules: [{ call, delay: 60_000, times: 1 }] });
  await signIn(page);
  await openRoom(page, other);
  await sendFile(page, '');
  await expect(uploads(page)).toContainText('正在上传');

  // A page of the same context shares the browser's storage with the first, though the upload
  // itself runs in the other page.
  const beside = await page.context().newPage();
  await beside.goto('/');
  await openRoom(beside, other);
  await uploads(beside).waitFor();
  // Time enough for the page to mistake an upload that is not its own for a broken one; the row
  // must still say 正在上传 afterwards.
  await beside.waitForTimeout(500);
  await expect(uploads(beside)).toContainText('正在上传');
  // The request ends with the page that ran it, and the page left over has to notice this by
  // itself.
  await page.close();
  await expect(uploads(beside)).toContainText('上传错误');
});

test('nine pictures lead to the newest message once, and leave whoever then scrolls up there', async ({
  page,
  server,
}) => {
  const { rid, other } = await converse(server);
  // Fifty messages give the list something to scroll through, so that the wheel can really move it
  // by 300 pixels.
  await server.control('POST', 'fill', { rid, count: 50 });
  await signIn(page);
  await openRoom(page, other);
  const picture = { name: '九宫格.png', mimeType: 'image/png', buffer: pictures('cat').content };
  await attach(page, 'library', ...Array<typeof picture>(9).fill(picture));
  await page.getByTestId('share-view').getByTestId('messagebox-send-message').click();
  // A second row shows that sending is in progress, so the scroll up falls between the pictures
  // and not after them.
  await uploads(page).nth(1).waitFor();
  await page.getByTestId('room-view-messages').hover();
  await page.mouse.wheel(0, -300);
  await expect(uploads(page)).toHaveCount(0);
  // The list was scrolled up by 300. Had a later picture pulled it down again, the distance would
  // be near 0; the bound of 250 leaves room for small shifts.
  expect((await rest(page)).below).toBeGreaterThan(250);
});

test('a cancelled file leaves nothing, and a refused one arrives once', async ({ page, server }) => {
  const { other, call } = await converse(server);
  await signIn(page);
  await openRoom(page, other);
  // Each rule serves for one upload; more is spread last and adds the delay or the answer.
  const rule = (more: object) => server.control('POST', 'rules', { rules: [{ call, times: 1, ...more }] });

  await rule({ delay: 60_000 });
  await sendFile(page, '不要了');
  // The delay set before keeps the row in place long enough to be cancelled.
  await uploads(page).getByTestId('room-upload-cancel').click();
  await expect(uploads(page)).toHaveCount(0);

  // A network that wants a login of its own answers with a page.
  await rule({ status: 200, body: '<html>请登录</html>' });
  await sendFile(page, '会到的');
  // Status 200 is not enough when the body is a web page: the row must report an error and stay
  // for another try.
  await expect(uploads(page)).toContainText('上传错误');
  // No further try helps while the server takes only smaller ones.
  await server.control('POST', 'settings', { FileUpload_MaxFileSize: 1000 });
  // The file has 5000 bytes, the default of chooseFile. Above a limit of 1000 the retry goes away,
  // below 1,000,000 it comes back, and the row follows the setting without a reload.
  await expect(uploads(page)).toContainText('只能上传1 kB以内的文件');
  await expect(page.getByTestId('room-upload-retry')).toHaveCount(0);
  await server.control('POST', 'settings', { FileUpload_MaxFileSize: 1_000_000 });
  await expect(page.getByTestId('room-upload-retry')).toBeVisible();
  // In the very frame in which the row has gone.
  const successor = page.waitForFunction(() => {
    // undefined keeps waitForFunction checking, by default on each animation frame, and a string
    // ends it. The wait is set up before the retry is clicked, while the row is still there, so a
    // gap between row and message would come out as 'nothing'.
    if (document.querySelector('[data-testid="room-upload"]')) return undefined;
    return document.body.innerText.includes('会到的') ? 'the message' : 'nothing';
  });
  await page.getByTestId('room-upload-retry').click();
  expect(await (await successor).jsonValue()).toBe('the message');
  await expect(page.getByText('会到的')).toHaveCount(1);
  await expect(page.getByText('不要了')).toHaveCount(0);
});

test('a file opens or is saved, but never runs, and no tab bears the login in its address', async ({
  page,
  server,
}) => {
  const { other } = await converse(server);
  await signIn(page);
  await openRoom(page, other);
  // Returns the attachment in the message, found by its file name, so each call needs a name of
  // its own.
  const send = async (name: string, mimeType: string, content: string) => {
    await attach(page, 'library', { name, mimeType, buffer: Buffer.from(content) });
    await page.getByTestId('share-view').getByTestId('messagebox-send-message').click();
    return page.getByTestId('message-attachment').filter({ hasText: name });
  };
  const text = await send('说明.txt', 'text/plain', '请各部门查收');
  // The tab is there before the file, and goes where none comes.
  for (const [status, answer] of [
    [404, '不在了'],
    [200, '请各部门查收'],
  ] as const) {
    let answerNow = () => {};
    // The promise runs its function at once, so answerNow is set before a request can come. Each
    // round has its own gate, which holds the file back until the test has seen 正在下载 in the new
    // tab.
    const answered = new Promise<void>((resolve) => {
      answerNow = resolve;
    });
    await page.route(/file-upload/, async (route) => {
      await answered;
      await route.fulfill({ status, contentType: 'text/plain', body: answer });
    });
    // The wait begins before the click, since a popup that opened earlier would be missed.
    const opened = page.waitForEvent('popup');
    await text.click();
    const tab = await opened;
    await expect(tab.getByText('正在下载')).toBeVisible();
    answerNow();
    if (status === 200) {
      await expect(tab.getByText(answer)).toBeVisible();
      // A blob: address is made inside the browser, so the address that the file was fetched from
      // does not show in the tab.
      expect(tab.url()).toMatch(/^blob:/);
      // A page that a link in the file leads to could put a false one in the app's place.
      expect(await tab.evaluate(() => window.opener === null)).toBe(true);
    } else {
      // After a 404 the tab that was opened ahead has to close by itself, and the page tells of
      // the failure in a dialog of its own.
      await expect.poll(() => tab.isClosed()).toBe(true);
      await page.getByRole('button', { name: 'OK' }).click();
    }
    // Takes this round's handler away, so that later requests do not meet its old answer.
    await page.unroute(/file-upload/);
  }

  // Some servers hand a file out by the type that its sender named. Of two, a browser takes the last.
  for (const [name, contentType] of [
    ['页面.html', 'text/html'],
    ['报价.pdf', 'application/pdf, text/html'],
  ] as const) {
    const file = await send(name, contentType, '<script>');
    await page.route(/file-upload/, (route) => route.fulfill({ contentType, body: '<script>' }));
    // A download event is the sign that the file was saved instead of shown. text/html, alone or
    // as the second of two types, must lead to this.
    const download = page.waitForEvent('download');
    await file.click();
    expect((await download).suggestedFilename()).toBe(name);
  }
});

test('a file that is too large takes no caption, and keeps no other from going', async ({ page, server }) => {
  const { other } = await converse(server);
  await server.control('POST', 'settings', { FileUpload_MaxFileSize: 5000 });
  await signIn(page);
  await openRoom(page, other);
  const file = (name: string, size: number) => ({ ...BINARY, name, buffer: Buffer.alloc(size, 'a') });
  // One byte above the limit and exactly at it: 5001 is refused, 5000 may go.
  await attach(page, 'library', file('large.bin', 5001), file('small.bin', 5000));
  const caption = page.getByTestId('share-view-caption');
  await expect(page.getByTestId('share-view-card')).toContainText('只能上传5 kB以内的文件');
  await expect(caption).toBeHidden();
  await page.getByTestId('attachment-strip-item').last().click();
  await caption.fill('第一行\n第二行');
  await page.getByTestId('attachment-strip-item').first().click();
  await expect(caption).toBeHidden();
  await page.getByTestId('attachment-strip-item').last().click();
  // The caption belongs to its file: a visit to the large one hides the field, but the text and
  // its line break are there again on return.
  await expect(caption).toHaveValue('第一行\n第二行');
  // The field must have room for both lines again, not just hold them, after it was hidden.
  expect((await caption.boundingBox())!.height).toBeGreaterThan(50);
  // The large file is still in the strip; the caption showing up in the room proves that the small
  // one went all the same.
  await page.getByTestId('share-view').getByTestId('messagebox-send-message').click();
  await expect(page.getByText('第二行')).toBeVisible();
});
