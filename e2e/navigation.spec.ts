/*
 * Walks through the app's screens in one and two columns, and checks where back, forward, keys,
 * taps and banners lead. The width of the window decides the layout: WIDE puts the room beside the
 * list, and a narrow one shows a single screen at a time. Screens left behind can stay in the
 * document, so many checks ask what is in the viewport and not just what is there.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { openRoom } from './room';
import { accept, signIn } from './signIn';

/**
 * The loop over sizes compares with this very object, so a copy with the same numbers would count
 * as narrow.
 */
const WIDE = { width: 1280, height: 800 };

const banner = (page: Page) => page.getByTestId('in-app-notification');
const sheet = (page: Page) => page.getByTestId('modal-sheet');
const roomTitle = (page: Page, name: string) => page.getByTestId(`room-view-title-${name}`);
const title = (page: Page, text: string) => page.getByRole('heading', { name: text, exact: true });

test('a tablet shows two columns from a width of 701 on', async ({ page }) => {
  await page.setViewportSize({ width: 701, height: 900 });
  await signIn(page);
  await expect(page.getByTestId('room-view')).toBeVisible();
  // 701 is the first width with two columns and 700 the last with one. On narrowing, the room
  // gives way to the list.
  await page.setViewportSize({ width: 700, height: 900 });
  await expect(page.getByTestId('room-view')).toBeHidden();
  await expect(page.getByTestId('room-list-view')).toBeVisible();
});

test('a sheet lies over both columns and closes whole', async ({ page }) => {
  await page.setViewportSize(WIDE);
  await signIn(page);
  const open = async () => {
    await page.getByTestId('rooms-list-view-sidebar').click();
    await page.getByTestId('settings-profile').click();
    await expect(page.getByTestId('profile-view-avatar')).toBeInViewport();
  };
  await open();
  await page.getByTestId('profile-view-avatar').click();
  await expect(sheet(page)).toBeVisible();
  // A point to the left of the sheet. One press there closes it, though the screens in it were
  // opened one after another.
  await page.mouse.click(20, 700);
  await expect(sheet(page)).toBeHidden();

  await open();
  // As low as a notebook's at 200%.
  await page.setViewportSize({ width: 720, height: 450 });
  // The sheet may shrink a little after the window does, so its height is read until it fits.
  await expect.poll(async () => (await sheet(page).boundingBox())?.height).toBeLessThanOrEqual(450);
  await page.goBack();
  await expect(page.getByTestId('settings-profile')).toBeInViewport();
  await page.keyboard.press('Escape');
  await expect(sheet(page)).toBeHidden();
});

test('a message for another room shows, and leads there', async ({ page, server }) => {
  await signIn(page);
  await page.getByText('我的', { exact: true }).click();
  await server.writeAs('second', '面馆在解放路');
  await expect(banner(page)).toContainText('面馆在解放路');
  await page.getByTestId('in-app-notification-open').click();
  await expect(roomTitle(page, '周可')).toBeInViewport();
  await expect(banner(page)).toBeHidden();

  await server.writeAs('second', '看到了吗');
  // The room is open now, so no banner should come. toBeHidden would pass before one had the time
  // to show.
  await page.waitForTimeout(1000);
  await expect(banner(page)).toBeHidden();
  // On a busy machine the way to the message takes its time, and covers the banner.
  await expect(page.getByTestId('loading')).toBeHidden();
  await server.writeAs('fanghai', '文件发你了');
  await page.getByTestId('in-app-notification-open').click();
  await expect(roomTitle(page, '方海')).toBeInViewport();
});

test('beside the list a room comes to the front from any tab', async ({ page }) => {
  await page.setViewportSize(WIDE);
  await signIn(page);
  // What no screen acts on is left to the browser, such as its own search where no room is open.
  const isTaken = (code: string, isComposing = false) =>
    page.evaluate((key) => !window.dispatchEvent(new KeyboardEvent('keydown', key)), {
      code,
      isComposing,
      ctrlKey: true,
      cancelable: true,
    });
  expect(await isTaken('KeyF')).toBe(false);

  await page.getByText('我的', { exact: true }).click();
  await expect(page.getByTestId('profile-view-avatar')).toBeVisible();
  for (const name of ['方海', '罗毅']) {
    await page.getByTestId('room-list-view').getByText(name, { exact: true }).click();
    await expect(roomTitle(page, name)).toBeInViewport();
  }
  // Also from a text field, which keeps only what it types.
  await page.getByTestId('messagebox-input').last().focus();
  // While an input method is composing, the keys belong to it, and the shortcut does nothing.
  expect(await isTaken('Digit2', true)).toBe(false);
  await page.keyboard.press('Control+1');
  await expect(roomTitle(page, '周可')).toBeInViewport();
  expect(await isTaken('KeyN')).toBe(true);
  await page.getByTestId('new-message-view-search').press('Escape');
  await expect(sheet(page)).toBeHidden();

  // What a menu is about stays below it.
  await page.getByTestId('room-view-messages').getByText('五分钟').click({ button: 'right' });
  await page.getByTestId('action-sheet').waitFor();
  // The menu is open, so Ctrl+2 must not change the room behind it.
  expect(await isTaken('Digit2')).toBe(false);
  await expect(roomTitle(page, '周可')).toBeAttached();
});

test('a room opened from another tab leads back there', async ({ page, server }) => {
  await signIn(page);
  await page.getByText('我的', { exact: true }).click();
  // The rule answers im.create with this room, and the contact button leads there.
  const body = { success: true, room: { _id: 'service', t: 'd' } };
  await server.control('POST', 'rules', { rules: [{ call: 'POST im.create', body }] });
  await page.getByTestId('profile-view-contact').click();
  await expect(page.getByTestId('room-view')).toBeInViewport();
  await page.getByLabel('返回').click();
  await expect(page.getByTestId('profile-view-avatar')).toBeInViewport();
  await page.getByText('消息', { exact: true }).last().click();
  // The room was opened over the tab 我的, so the messages tab shows its list without it.
  await expect(page.getByTestId('room-view')).toBeHidden();
});

test("beside the list, the browser's back leads from a person to the tab where they were found", async ({
  page,
}) => {
  await page.setViewportSize(WIDE);
  await signIn(page);
  await page.getByText('联系人', { exact: true }).click();
  await page.getByTestId('directory-view').getByText('方海', { exact: true }).click();
  await expect(roomTitle(page, '方海')).toBeInViewport();
  await page.goBack();
  await expect(page.getByTestId('directory-view')).toBeInViewport();
  // The room opened in the messages tab, which keeps it. So the step before the contacts now shows
  // 方海 as well.
  await page.goBack();
  await expect(roomTitle(page, '方海')).toBeInViewport();
});

for (const size of [{ width: 390, height: 844 }, WIDE]) {
  test(`the browser's back leads step by step to the first screen, ${size.width} wide`, async ({
    page,
    server,
  }) => {
    // The id of this message becomes the tmid of the next, which makes a thread named after the
    // first text.
    const { rid, _id: tmid } = await server.writeAs('second', '周五去哪里');
    const message = { rid, msg: '| 路线 | 用时 |\n| --- | --- |\n| 北坡 | 三小时 |', tmid };
    await server.act('second', 'POST chat.sendMessage', { message });

    await page.setViewportSize(size);
    await signIn(page);
    await page.getByTestId('room-list-view').getByText('周可', { exact: true }).click();
    await page.getByTestId('room-view-messages').getByText('北坡').click();
    const thread = page.getByTestId('room-view-title-周五去哪里');
    await expect(thread).toBeVisible();
    // The table can stand in the room as well as in the thread over it; last takes the later one.
    await page.getByTestId('markdown-table').last().click();
    const table = title(page, '表格');
    await expect(table).toBeVisible();

    await page.goBack();
    await expect(table).toBeHidden();
    await expect(thread).toBeVisible();
    // Forward must not bring the table back: otherwise the next back would end at the thread and
    // not at the room.
    await page.goForward();
    await expect(thread).toBeVisible();
    await page.goBack();
    await expect(roomTitle(page, '周可')).toBeInViewport();
    await expect(thread).toBeHidden();
    if (size !== WIDE) {
      await page.goBack();
      await expect(page.getByTestId('room-view')).toBeHidden();
    }
    await expect(page.getByTestId('room-list-view')).toBeInViewport();
  });
}

test('an entry of the history with a wrong number leads no step astray', async ({ page }) => {
  await signIn(page);
  await page.getByTestId('room-list-view').getByText('周可', { exact: true }).click();
  await expect.poll(() => page.evaluate(() => history.state?.step)).toBe(1);
  // As browsers leave it when a page is reloaded on its way to another entry.
  await page.evaluate(() => history.replaceState({ step: history.state.step + 1 }, ''));
  // The entry now says 2, though opening one room had led to step 1. After the reload a single
  // back must still close the room.
  await page.reload();
  await page.getByTestId('room-list-view').getByText('周可', { exact: true }).click();
  await expect(roomTitle(page, '周可')).toBeInViewport();
  await page.goBack();
  await expect(page.getByTestId('room-view')).toBeHidden();
  await expect(page.getByTestId('room-list-view')).toBeInViewport();
});

test("the browser's back leaves the app from the first login screen", async ({ page, server }) => {
  await accept(page);
  await page.getByText('Halvora号登录').click();
  await expect(title(page, 'Halvora号登录')).toBeInViewport();
  await page.goBack();
  await expect(page.getByText('本机号码一键登录')).toBeInViewport();
  await page.goBack();
  // The first login screen was the first entry of the app, so one more back ends at an address
  // that is not the server's.
  expect(page.url()).not.toContain(server.url);
});

test('a room whose code could not be fetched opens at the next try', async ({ page }) => {
  const code = /\/furtherScreens-.*\.js/;
  await page.route(code, (route) => route.abort());
  await signIn(page);
  await page
    .getByTestId(/^rooms-list-view-item/)
    .first()
    .click();
  // The fetch must have failed before the route goes, or the room could open at the first try.
  await page.getByTestId('screen-retry').waitFor();

  await page.unroute(code);
  await page.getByTestId('screen-retry').click();
  await expect(page.getByTestId('messagebox')).toBeVisible();
});

test('a hasty second tap on "back" reaches nothing on the screen behind', async ({ page }) => {
  await signIn(page);
  await openRoom(page, '周可');
  // Measured beforehand, as the button leaves with its screen while the taps go to a fixed point.
  const { x, y } = (await page.getByTestId('header-back').boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const begin = Date.now() / 1000;
  // A busy machine may bring the taps further apart than the finger made them.
  const touch = (type: 'touchStart' | 'touchEnd', after: number) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchStart' ? [{ x: x + 20, y: y + 20 }] : [],
      timestamp: begin + after,
    });
  await touch('touchStart', 0);
  await touch('touchEnd', 0.03);
  await page.waitForTimeout(120);
  await touch('touchStart', 0.15);
  await touch('touchEnd', 0.18);
  await expect(page.getByTestId('room-list-view')).toBeInViewport();
  // The button for the drawer stands where "back" stood.
  await page.waitForTimeout(500);
  await expect(page.getByTestId('sidebar-view')).not.toBeInViewport();
  await page.getByTestId('rooms-list-view-sidebar').click();
  await expect(page.getByTestId('sidebar-view')).toBeInViewport();
});
