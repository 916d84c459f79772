/*
 * Drives the web application that the app shows in an iframe, and checks what passes between the
 * two. The tests sign in, open the tab and then act inside the topmost frame, while headings,
 * rooms and the back button are looked up in the app around it. The first test follows requests
 * that the app must carry out, the second sends such requests from a foreign origin and expects
 * silence, and the third makes the frame fail to load and recover.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { signIn } from './signIn';

/** The page on top. */
const webPage = (page: Page) => page.frameLocator('iframe').last();
const title = (page: Page, text: string) => page.getByRole('heading', { name: text, exact: true });

async function openProject(page: Page) {
  await signIn(page);
  await page.getByText('Halvora', { exact: true }).last().click();
  await webPage(page).getByText('晨雾灯二代').click();
  await expect(title(page, '项目详情')).toBeInViewport();
}

test('a page of the web application knows the user, opens pages and a chat, and is returned to', async ({
  page,
}) => {
  await openProject(page);
  // The listener has to be there before confirm() is called: without one Playwright dismisses the
  // dialog, and the result would be false.
  page.once('dialog', (question) => question.accept());
  expect(
    await page
      .frames()
      .at(-1)!
      .evaluate(() => window.confirm('收藏这个项目？')),
  ).toBe(true);
  // The double press must open the room only once, because a single step back has to show the
  // project again.
  await webPage(page).getByText('联系发布人').dblclick();
  await expect(page.getByTestId('room-view-title-周可')).toBeInViewport();
  await page.getByTestId('header-back').click();
  await expect(title(page, '项目详情')).toBeInViewport();
  await expect(webPage(page).getByText('晨雾灯二代')).toBeInViewport();
  await page.goBack();
  await expect(webPage(page).getByText('林晓舟，您好')).toBeInViewport();

  // Without a title there is no header, and the page closes itself.
  await webPage(page).getByText('防骗指南').dblclick();
  await expect(page.getByRole('heading')).toHaveCount(0);
  await webPage(page).getByText('返回').dblclick();
  await expect(title(page, 'Halvora')).toBeInViewport();

  await page.getByText('我的', { exact: true }).last().click();
  await page.getByTestId('my-view-button').click();
  await expect(title(page, '我查看过的')).toBeInViewport();
  // None where the browser refuses storage to a page in a frame.
  await expect(webPage(page).getByText(/查看过 [01] 个项目/)).toBeVisible();
  // An image that failed to load has a naturalWidth of 0, so the number proves that the picture
  // arrived.
  await expect(webPage(page).locator('img')).toHaveJSProperty('naturalWidth', 88);
});

test('a page of another origin is told nothing and can do nothing', async ({ page, server }) => {
  const ELSEWHERE = 'http://elsewhere.localhost/';
  const body = `<p>别处</p><script>
    window.heard = [];
    addEventListener('message', ({ data }) => heard.push(data));
    const requests = [{ method: 'getUser' }, { method: 'getAvatar' }, { method: 'goRoom', username: 'fanghai' },
      { method: 'go', title: '冒充' }, { method: 'back' }];
    for (const request of requests) parent.postMessage(JSON.stringify(request), '*');
  </script>`;
  await page.route(ELSEWHERE, (route) => route.fulfill({ contentType: 'text/html; charset=utf-8', body }));
  await openProject(page);
  // The Frame object outlives the navigation below, so the later evaluate('heard') reads the
  // foreign document.
  const frame = page.frames().at(-1)!;
  await frame.evaluate((address) => location.assign(address), ELSEWHERE);
  await expect(webPage(page).getByText('别处')).toBeVisible();
  // Silence cannot be polled for: an empty list would pass at once. The second gives a wrong
  // answer time to arrive.
  await page.waitForTimeout(1000);
  expect(await frame.evaluate('heard')).toEqual([]);
  expect(await server.log('POST im.create')).toEqual([]);
  await expect(title(page, '项目详情')).toBeInViewport();

  // Back in the application, the page and the app hear each other again.
  await page.evaluate(() => history.back());
  await webPage(page).getByText('联系发布人').click();
  await expect(page.getByTestId('room-view-title-周可')).toBeInViewport();
});

test('a web application out of reach can be tried again, and is come back to by its tab', async ({
  page,
}) => {
  const address = /\/\/discover\./;
  await page.route(address, (route) => route.abort());
  await signIn(page);
  await page.getByText('Halvora', { exact: true }).last().click();
  await expect(page.getByText('网络异常')).toBeVisible();
  await page.unroute(address);
  await page.getByRole('button', { name: '重试' }).click();
  const greeting = webPage(page).getByText('林晓舟，您好');
  await expect(greeting).toBeVisible();

  // A site that no frame may show.
  const refusal = { headers: { 'X-Frame-Options': 'DENY' }, body: '' };
  await page.route('http://elsewhere.localhost/', (route) => route.fulfill(refusal));
  const frame = page.frames().at(-1)!;
  await frame.evaluate(() => location.assign('http://elsewhere.localhost/'));
  // The greeting must be gone first, or the last check would pass on the old page, without the tab
  // having done anything.
  await expect(greeting).toHaveCount(0);
  await page.getByText('Halvora', { exact: true }).last().click();
  await expect(greeting).toBeVisible();
});
