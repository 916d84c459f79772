/*
 * Covers the lists of people nearby and of one's team, the naming of an inviter by code, and the
 * saved invitation poster. The tests start from a signed-in page and disturb it in two ways: rules
 * make the chat server itself refuse a call, while `page.route` steps in between the page and the
 * network. What the lists asked for is then read from the server's log, so that a page asked for
 * twice or left out shows up as well.
 */
import { readFileSync } from 'node:fs';

import type { Locator, Page } from '@playwright/test';
import jsQR from 'jsqr';

import { expect, test } from './fixtures';
import { signIn } from './signIn';

const open = async (page: Page, entry: string) => {
  await page.getByRole('button', { name: '我的', exact: true }).click();
  await page.getByText(entry).click();
};

/** Turns the wheel until the list has come so far. */
const scrollTo = (page: Page, goal: Locator) =>
  expect(async () => {
    // The wheel turns whatever lies under the pointer, so callers hover over a row of the list
    // first. The short wait below makes for many turns instead of one long look.
    await page.mouse.wheel(0, 2000);
    await expect(goal).toBeVisible({ timeout: 200 });
  }).toPass();

test.describe('people nearby', () => {
  test.use({ permissions: ['geolocation'], geolocation: { latitude: 30.2741, longitude: 120.1551 } });

  test('come page by page, nearest first, also after a page that failed', async ({ page, server }) => {
    // The offsets asked for so far, in order. They are compared as strings, because that is how
    // they stand in the log.
    const pages = async () => (await server.log('POST users.nearest')).map(({ params }) => params?.offset);
    await signIn(page);
    await page.getByRole('button', { name: '通讯录' }).click();
    await page.getByRole('tab', { name: '附近的人' }).click();
    const rows = page.getByTestId(/^nearest-view-item/);
    await expect(rows.first()).toContainText(/\d米$/);
    expect(await pages()).toEqual(['0']);

    // Set after the first page has come, so it is the second one that fails.
    await server.control('POST', 'rules', { rules: [{ call: 'POST users.nearest', status: 500, times: 1 }] });
    await rows.first().hover();
    const again = page.getByText('是', { exact: true });
    await scrollTo(page, again);
    await again.click();
    await scrollTo(page, page.getByText('Halvora号:friend126'));
    // The second 100 is the repeated request for the page that failed. The list goes on from there
    // and does not start again at 0.
    expect(await pages()).toEqual(['0', '100', '100']);

    // A wheel turned on at the top loads the list anew.
    await page.mouse.wheel(0, -20_000);
    await page.waitForTimeout(400);
    await page.mouse.wheel(0, -120);
    await page.mouse.wheel(0, -120);
    await expect.poll(pages).toEqual(['0', '100', '100', '0']);
  });
});

test('who came without an invitation names the inviter by a code', async ({ page }) => {
  await signIn(page);
  await open(page, '我的邀请人');
  const submit = page.getByTestId('invitor-view-submit');
  const code = page.getByTestId('invitor-view-company');
  await expect(submit).toBeDisabled();
  await code.fill('nobody');
  await submit.click();
  await expect(code).toHaveAttribute('aria-invalid', 'true');

  // Cuts the connection for one request only. The second press then gets through with the code
  // that is still in the field.
  await page.route('**/member/bind_parent', (route) => route.abort(), { times: 1 });
  await code.fill('admin');
  await submit.click();
  await expect(page.getByText('网络请求失败')).toBeVisible();
  await page.getByText('OK').click();
  await submit.click();
  await expect(page.getByTestId('invite_friend-view').getByText('陈立群')).toBeVisible();

  await page.getByText('公司公告').click();
  await page.getByTestId('room-view').waitFor();
  await page.goBack();
  await page.getByText('发消息').click();
  await page.getByTestId('room-view').waitFor();
});

test('a team of 45 comes in five pages, also where nobody may ask for so many one by one', async ({
  page,
  server,
}) => {
  await signIn(page);
  // Every lookup of a single user is refused, up to 99 of them, so the rows have to get by without
  // such calls.
  await server.control('POST', 'rules', { rules: [{ call: 'GET users.info', status: 429, times: 99 }] });
  await open(page, '我的团队');
  await expect(page.getByText('45人')).toBeVisible();
  const rows = page.getByTestId(/^team-member/);
  await rows.first().hover();
  await scrollTo(page, page.getByTestId('team-member-friend036'));
  const pages = await server.log('GET /app_v1/member/team_list');
  // Each page is asked for once and in order, although the wheel may turn on while one is loading.
  expect(pages.map(({ params }) => params?.page)).toEqual(['1', '2', '3', '4', '5']);
});

test('the poster is saved as a picture whose code leads to the invitation', async ({ page, server }) => {
  await signIn(page);
  // As if the code were kept where the browser may show it and the page not copy it.
  const code = 'http://elsewhere.localhost/code.png';
  // Takes the server's real answer and changes nothing in it but the address of the code.
  await page.route('**/member/share_info', async (route) => {
    const answer = await (await route.fetch()).json();
    answer.data.image = code;
    await route.fulfill({ json: answer });
  });
  await page.route(code, async (route) => {
    // A request that asks for leave to read a picture from elsewhere carries an `Origin` header,
    // and a plain image element's does not. So the code is displayed, but a copy of it cannot be
    // had and saving must report a failure.
    if (route.request().headers().origin) return route.abort();
    await route.fulfill({ response: await route.fetch({ url: `${server.url}/invitation/demo/code.png` }) });
  });
  await open(page, '邀请好友');
  const save = page.getByText('保存到相册', { exact: true });
  await save.click();
  await expect(page.getByText('保存到相册失败')).toBeVisible();
  await page.getByText('OK').click();

  // With the routes gone, the view is left and opened anew so that it gets the unchanged address.
  await page.unrouteAll();
  await page.goBack();
  await open(page, '邀请好友');
  const download = page.waitForEvent('download');
  await save.click();
  const path = await (await download).path();
  await expect(page.getByText('保存到相册成功')).toBeVisible();

  // The saved file is read by Node and handed over as base64, as the browser is what decodes the
  // JPEG.
  const { data, width, height } = await page.evaluate(async (content) => {
    const picture = await createImageBitmap(await (await fetch(`data:image/jpeg;base64,${content}`)).blob());
    // As small as a phone shows it: a camera has no more to go by.
    const [width, height] = [picture.width / 3, picture.height / 3];
    // A third of the size may be a fraction, which the canvas cuts off: 1000 / 3 becomes 333.
    // Hence the size returned is that of the pixels, since jsQR needs exactly four bytes for each
    // of them.
    const context = new OffscreenCanvas(width, height).getContext('2d')!;
    context.drawImage(picture, 0, 0, width, height);
    const pixels = context.getImageData(0, 0, width, height);
    return { width: pixels.width, height: pixels.height, data: Array.from(pixels.data) };
  }, readFileSync(path).toString('base64'));
  // `jsQR` gives null when it finds no code, and the comparison then fails on undefined.
  expect(jsQR(Uint8ClampedArray.from(data), width, height)?.data).toBe(`${server.url}/invitation/demo`);
});
