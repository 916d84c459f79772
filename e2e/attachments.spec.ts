import { setTimeout } from 'node:timers/promises';

import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { sendText } from './room';
import { signIn } from './signIn';
import { findFiles } from './storedFiles';

/** The demo's room with two voice messages of one file name, and a video. */
async function openClips(page: Page) {
  await signIn(page);
  const room = page.getByText('晨雾灯硬件', { exact: true });
  await page.getByText('项目组', { exact: true }).click();
  await room.click();
  await expect(page.getByTestId('voice-message')).toHaveCount(2);
}

test('one voice message sounds at a time, and each is downloaded once', async ({ page }) => {
  const bodies = new Map<string, number>();
  page.on('requestfinished', async (request) => {
    const { pathname } = new URL(request.url());
    if (pathname.endsWith('/voice.wav')) bodies.set(pathname, (bodies.get(pathname) ?? 0) + 1);
  });
  await openClips(page);
  const [first, second] = [0, 1].map((index) => page.getByTestId('voice-message').nth(index));
  await first!.click();
  await expect(first!).toHaveAttribute('aria-pressed', 'true');
  await second!.click();
  await expect(second!).toHaveAttribute('aria-pressed', 'true');
  await expect(first!).toHaveAttribute('aria-pressed', 'false');
  // It rests by itself when it has ended.
  await expect(second!).toHaveAttribute('aria-pressed', 'false');
  await second!.click();
  await expect(second!).toHaveAttribute('aria-pressed', 'true');
  expect([...bodies.values()]).toEqual([1, 1]);
});

test('a voice message falls silent as it is deleted, and its file goes', async ({ page, server }) => {
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      Object.assign(window, { heard: this });
      // It must not fall silent by its own end.
      this.loop = true;
      return play.call(this);
    };
  });
  const isHeard = () => page.evaluate(() => !(window as unknown as { heard: HTMLMediaElement }).heard.paused);
  const countFiles = async () => (await findFiles(page)).filter((path) => path.endsWith('voice.wav')).length;
  type Room = { _id: string; name?: string; fname?: string };
  type Message = { _id: string; u: { username: string }; attachments?: { audio_url?: string }[] };
  const { update } = await server.act<{ update: Room[] }>('demo', 'GET rooms.get');
  const roomId = update.find(({ name, fname }) => (fname ?? name) === '晨雾灯硬件')!._id;
  const { messages } = await server.act<{ messages: Message[] }>('demo', 'GET groups.history', {
    roomId,
    count: 1000,
  });
  const last = messages.find(({ attachments }) => attachments?.[0]?.audio_url)!;
  await openClips(page);
  await expect.poll(countFiles).toBe(2);
  await page.getByTestId('voice-message').last().click();
  await expect.poll(isHeard).toBe(true);
  await server.act(last.u.username, 'POST chat.delete', { roomId, msgId: last._id });
  await expect.poll(isHeard).toBe(false);
  await expect(page.getByTestId('voice-message')).toHaveCount(1);
  await expect.poll(countFiles).toBe(1);
});

test('a video is downloaded, plays again and again, and can be reported from wherever it was opened', async ({
  page,
  server,
}) => {
  await openClips(page);
  await page.getByTestId('video-message-absent').click();
  await page.getByTestId('video-message-ready').click();
  const video = page.getByTestId('video-player-view').locator('video');
  await expect(video).toHaveJSProperty('loop', true);
  await expect(video).toHaveJSProperty('paused', false);
  // As phones do when the page leaves their screen.
  await video.evaluate((element: HTMLVideoElement) => element.pause());
  await page.getByTestId('video-player-play').click();
  await expect(video).toHaveJSProperty('paused', false);

  const report = async (answer: string) => {
    await page.getByTestId('video-player-report').click();
    await page.getByRole('menuitem', { name: '该视频包含露骨色情内容' }).click();
    await expect(page.getByTestId('dialog')).toContainText(answer);
    await page.getByText('OK', { exact: true }).click();
  };
  await report('消息举报成功');
  await page.getByTestId('video-player-close').click();
  await expect(video).toBeHidden();

  // There a row is a file, whose message is still to be found.
  await page.getByTestId('room-header').click();
  await page.getByTestId('room-actions-files').click();
  await page.getByTestId('room-files-view').getByTestId('video-message-ready').click();
  const refusal = { call: 'GET groups.messages', status: 500, times: 1 };
  await server.control('POST', 'rules', { rules: [refusal] });
  await report('错误提示');
  await report('消息举报成功');
  const reported = (await server.log('POST chat.reportMessage')).map(({ params }) => params?.messageId);
  expect(reported).toEqual([reported[0], reported[0]]);
});

test('a picture that could not be loaded comes with the next connection', async ({ page, server }) => {
  const files = /\/file-upload\//;
  await page.route(files, (route) => route.abort());
  await signIn(page);
  await page.getByText('周可', { exact: true }).first().click();
  // Another way to the file is tried first.
  await page.getByTestId('message-image-retry').first().waitFor();
  await page.unroute(files);
  const isLoaded = page.waitForResponse(files, { timeout: 40_000 });
  await server.control('POST', 'sockets', { action: 'close' });
  expect((await isLoaded).ok()).toBe(true);
});

test('a picture comes closer by the wheel, and is saved under its name', async ({ page }) => {
  await signIn(page);
  await page.getByText('周可', { exact: true }).first().click();
  await page.getByTestId('message-image').last().click();
  const picture = page.getByTestId('image-viewer-picture');
  const width = async () => (await picture.boundingBox())!.width;
  await expect.poll(width).toBe(390);
  await picture.hover();
  await page.mouse.wheel(0, -400);
  await expect.poll(width).toBeGreaterThan(800);
  const download = page.waitForEvent('download');
  await page.getByTestId('save-image').click();
  expect((await download).suggestedFilename()).toMatch(/\.png$/);
  await page.getByTestId('close-attachment-view').click();
  await expect(picture).toBeHidden();

  await page.getByTestId('message-image').first().click();
  await expect(picture).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(picture).toBeHidden();
});

test('a picture that the browser can’t show can be had as a file', async ({ page }) => {
  await page.route(/file-upload/, (route) => route.fulfill({ contentType: 'image/tiff', body: 'II*' }));
  await signIn(page);
  await page.getByText('周可', { exact: true }).first().click();
  const download = page.waitForEvent('download');
  await page.getByTestId('unshown-file').last().click();
  expect((await download).suggestedFilename()).toMatch(/\.png$/);
});

test('a long screenshot opens at full width from its top', async ({ page }) => {
  const body = '<svg xmlns="http://www.w3.org/2000/svg" width="1080" height="13800"/>';
  await page.route(/file-upload/, (route) => route.fulfill({ contentType: 'image/svg+xml', body }));
  await signIn(page);
  await page.getByText('周可', { exact: true }).first().click();
  await page.getByTestId('message-image').last().click();
  const place = async (part: string) => (await page.getByTestId(part).boundingBox())!;
  await expect
    .poll(async () => (await place('image-viewer-picture')).height)
    .toBeCloseTo((390 / 1080) * 13_800, 0);
  expect((await place('image-viewer-picture')).y).toBeCloseTo((await place('image-viewer')).y, 0);
});

test('a drawing that freezes the room does so once: the next start shows a link in its place', async ({
  page,
  server,
  context,
}) => {
  const level = (depth: number) => `<g id="l${depth}">${`<use href="#l${depth - 1}"/>`.repeat(10)}</g>`;
  const levels = Array.from({ length: 10 }, (_, index) => level(index + 1)).join('');
  const body = `<svg xmlns="http://www.w3.org/2000/svg"><circle id="l0" r="1"/>${levels}</svg>`;
  await context.route('http://pictures.example/a.svg', (route) =>
    route.fulfill({ contentType: 'image/svg+xml', body }),
  );
  await server.writeAs('second', '![图纸](http://pictures.example/a.svg)');
  await signIn(page);
  const roomOf = (shown: Page) => shown.getByText('周可', { exact: true }).first();
  await roomOf(page).click();
  const hear = () => Promise.race([page.evaluate(() => 'an answer'), setTimeout(5000, 'nothing')]);
  await expect.poll(hear).toBe('nothing');
  await page.close();

  const next = await context.newPage();
  await next.goto('/');
  await roomOf(next).click();
  await expect(next.getByRole('link', { name: '图纸' })).toBeVisible();
  await sendText(next, '看到了');
  await expect(next.getByText('看到了', { exact: true })).toBeVisible();
});

test('a picture from elsewhere is there again after a page that ended while it was loaded', async ({
  page,
  server,
}) => {
  const address = 'http://pictures.example/a.png';
  await page.route(address, () => {});
  await server.writeAs('second', `![照片](${address})`);
  await signIn(page);
  const isAsked = page.waitForRequest(address);
  await page.getByText('周可', { exact: true }).first().click();
  await isAsked;
  await page.unroute(address);
  const body = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
  await page.route(address, (route) => route.fulfill({ contentType: 'image/svg+xml', body }));
  await page.reload();
  await page.getByText('周可', { exact: true }).first().click();
  const picture = page.getByRole('img', { name: '照片' });
  await expect(picture).toHaveJSProperty('naturalWidth', 9);
});

test.describe('with a mouse', () => {
  // Without one, nothing in a room can be selected.
  test.use({ hasTouch: false });

  test('what is copied from a room holds no login, also where the page may not read its pictures', async ({
    page,
    server,
    context,
  }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write']);
    await server.control('POST', 'settings', { Accounts_AvatarBlockUnauthenticatedAccess: true });
    await signIn(page);
    const openRoom = () => page.getByText('周可', { exact: true }).first().click();
    const picture = page.getByTestId('message-image').first().locator('img');
    const copyRoom = async () => {
      await expect
        .poll(() => picture.evaluate((img: HTMLImageElement) => img.naturalWidth))
        .toBeGreaterThan(0);
      await page
        .getByTestId('room-view-messages')
        .evaluate((list) => getSelection()!.selectAllChildren(list));
      await page.keyboard.press('Control+C');
      return page.evaluate(async () => {
        const [copied] = await navigator.clipboard.read();
        return (await copied!.getType('text/html')).text();
      });
    };

    await openRoom();
    expect(await copyRoom()).toContain('<img');
    await picture.click();
    await expect(page.getByTestId('image-viewer-picture').locator('img')).toBeVisible();
    expect(await page.content()).not.toContain('zn_token');

    // As if the files were kept elsewhere.
    await page.route(/file-upload/, (route) =>
      route.request().resourceType() === 'fetch' ? route.abort() : route.continue(),
    );
    await page.reload();
    await openRoom();
    const copied = await copyRoom();
    expect(await picture.getAttribute('src')).toContain('zn_token');
    expect(copied).toContain('/file-upload/');
    expect(copied).not.toContain('zn_token');
  });
});
