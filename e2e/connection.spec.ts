/*
 * Drives the app through refused, delayed and cut connections and checks that it finds its way
 * back. A rule is set before the reload, login or start whose call it concerns, since it has no
 * effect on a call that has already been answered. Recovery is read from the page and, where the
 * number or kind of calls matters, from the server's log or from the calls answered in the
 * browser. `refuse` and `row` serve several tests, while `logInAtOnce` runs inside the page so
 * that no round trip to the test lies between seeing the form and using it.
 */
import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { sendText } from './room';
import { accept, signIn, typePassword } from './signIn';

const PIN = '钉选';
const STAR = '标星';

const refuse = (server: ChatServer, ...rules: object[]) => server.control('POST', 'rules', { rules });

/**
 * Keeps to the visible match, because a hidden second copy of the row would make the locator
 * ambiguous and Playwright would refuse to act on it.
 */
const row = (page: Page, name: string) =>
  page.getByTestId(`rooms-list-view-item-${name}`).filter({ visible: true });

/** Fills in and sends the login form in the very moment in which it is there. */
const logInAtOnce = (page: Page) =>
  page.evaluate(async () => {
    // Looks again after each zero timeout, which gives the page its turn to render; without that
    // pause the loop would block the very thing it waits for. It has no limit of its own, so only
    // the test's timeout ends it.
    const appears = async <Found>(find: () => Found | null | undefined) => {
      for (;;) {
        const found = find();
        if (found) return found;
        await new Promise((resolve) => setTimeout(resolve));
      }
    };
    const field = (name: string) =>
      appears(() => document.querySelector<HTMLInputElement>(`input[data-testid="${name}"]`));
    const fill = (input: HTMLInputElement, text: string) => {
      // Goes through the prototype's setter because a framework such as React puts its own `value`
      // property on the element. A plain assignment would be recorded there, and the event that
      // follows would then count as no change.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, text);
      input.dispatchEvent(new Event('input', { bubbles: true }));
    };
    const link = await appears(() =>
      [...document.querySelectorAll<HTMLElement>('[role="button"], [tabindex="0"]')].find(
        ({ textContent }) => textContent === 'Halvora号登录',
      ),
    );
    link.click();
    fill(await field('login-view-email'), 'demo');
    fill(await field('login-view-password'), 'halvora-demo');
    // Waits until the button is no longer marked as disabled, so the click cannot land while the
    // form still refuses it.
    const submit = await appears(() =>
      document.querySelector<HTMLElement>('[data-testid="login-view-submit"]:not([aria-disabled="true"])'),
    );
    submit.click();
  });

test('a login that is sent with the first sight of the form gets inside', async ({ page }) => {
  test.slow();
  const devtools = await page.context().newCDPSession(page);
  // Running four times slower widens the gap between the form being drawn and the page being ready
  // for input, which is the moment under test.
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  await page.goto('/');
  await page.getByText('同意并继续').click();
  await logInAtOnce(page);
  await expect(page.getByTestId('room-list-view')).toBeVisible({ timeout: 60_000 });
});

test('a login ends with its form, and a busy server is no wrong password', async ({ page, server }) => {
  await accept(page);
  await page.getByText('Halvora号登录').click();
  await refuse(server, { call: 'POST login', status: 429, body: { success: false, error: 'Too many' } });
  await typePassword(page, 'demo');
  await expect(page.getByText('操作太频繁，请稍后再试')).toBeVisible();
  await page.getByText('OK', { exact: true }).click();

  await refuse(server, { call: 'POST login', delay: 2000 });
  await typePassword(page, 'demo');
  await page.goBack();
  await page.getByText('手机短信登录').click();
  // Outlasts the 2000 ms by which the login is held back, so its late answer has arrived and would
  // show here if it still pulled the user away from the phone form.
  await page.waitForTimeout(3000);
  await expect(page.getByTestId('mobile-verify-send')).toBeVisible();
});

test('a session that is refused in passing goes on by itself', async ({ page, server }) => {
  await signIn(page);
  await expect(row(page, '周可')).toBeVisible();
  // Neither answer says that the session is over: one reports too many calls, the other is not
  // even JSON. The 401 in the next test is what leads to the login.
  await refuse(
    server,
    { call: 'POST login', status: 429, body: { success: false } },
    { call: 'POST login', status: 403, body: '<h1>Forbidden</h1>' },
  );
  await page.reload();
  await expect(page.getByTestId('status-strip')).toContainText('服务器繁忙');
  // A message written now can reach the row only if the session has resumed, so its text proves
  // more than a hidden status strip would.
  await server.writeAs('second', '还在吗？');
  await expect(row(page, '周可')).toContainText('还在吗？', { timeout: 30_000 });
  await expect(page.getByTestId('status-strip')).toBeHidden();
});

test('a session that the server ends leads to the login, and what was not sent is there after it', async ({
  page,
  server,
}) => {
  await signIn(page);
  await refuse(server, { call: 'POST chat.sendMessage', status: 500, body: { success: false } });
  await row(page, '周可').click();
  await sendText(page, '还没发出去');
  // A locator is looked up anew at each use, so this one also serves after the reload and the
  // second login.
  const text = page.getByTestId('room-view-messages').getByText('还没发出去');
  await expect(text).toBeVisible();
  const body = { status: 'error', message: 'User is not activated' };
  await refuse(server, { call: 'POST login', status: 401, body });
  await page.reload();
  await expect(page.getByText('服务器已将您退出登录，请重新登录')).toBeVisible();
  await page.getByText('OK', { exact: true }).click();
  await page.getByText('Halvora号登录').click();
  await typePassword(page, 'demo');
  await row(page, '周可').click();
  await expect(text).toBeVisible();
});

test('a right and a setting that change while the connection is cut count after it', async ({
  page,
  server,
}) => {
  const setHolders = (roles: string[]) =>
    server.act('admin', 'POST permissions.update', { permissions: [{ _id: 'pin-message', roles }] });
  const option = (name: string) => page.getByRole('menuitem', { name, exact: true });
  await setHolders(['user']);
  await server.writeAs('second', '看一下这个');
  await signIn(page);
  await row(page, '周可').click();
  const openMenu = () =>
    page.getByTestId('room-view-messages').getByText('看一下这个').click({ button: 'right' });
  await openMenu();
  await expect(option(PIN)).toBeVisible();
  await expect(option(STAR)).toBeVisible();
  await page.keyboard.press('Escape');

  await server.control('POST', 'sockets', { action: 'down' });
  await setHolders(['admin']);
  await server.control('POST', 'settings', { Message_AllowStarring: false });
  // Cleared before the sockets return, so a `permissions.listAll` found in the log can only come
  // from the time after the cut.
  await server.control('DELETE', 'log');
  await server.control('POST', 'sockets', { action: 'restore' });
  const isAsked = async () => (await server.log()).some(({ call }) => call === 'GET permissions.listAll');
  await expect.poll(isAsked, { timeout: 30_000 }).toBe(true);
  // The new rights may reach the menu a little after the call is logged, hence the retries.
  // `isVisible` does not wait, so the copy entry is awaited first as a sign that the menu is
  // drawn. Escape comes before the comparison, so that a failed round leaves no menu open for the
  // next.
  await expect(async () => {
    await openMenu();
    await expect(option('复制')).toBeVisible();
    const isThere = [await option(PIN).isVisible(), await option(STAR).isVisible()];
    await page.keyboard.press('Escape');
    expect(isThere).toEqual([false, false]);
  }).toPass();
});

test('a room that was opened without a network loads once there is one', async ({ page, context }) => {
  await signIn(page);
  await expect(row(page, '周可')).toBeVisible();
  await context.setOffline(true);
  await row(page, '周可').click();
  await expect(page.getByText('网络异常')).toBeVisible();
  await page.waitForTimeout(3000);
  await context.setOffline(false);
  // Any loaded message will do. The pattern wants at least 17 word characters after the prefix, so
  // an element with a shorter id does not count.
  await expect(
    page
      .getByTestId('room-view-messages')
      .getByTestId(/^message-\w{17,}$/)
      .first(),
  ).toBeVisible();
});

test('a room that was read and left without a network counts as read once there is one', async ({
  page,
  context,
  server,
}) => {
  await signIn(page);
  // Opened, it has all that was there read.
  await row(page, '周可').click();
  // This first call is the base for the count at the end: one here and one after the network
  // returns make two, although the room is opened twice in between.
  await expect.poll(async () => (await server.log('POST subscriptions.read')).length).toBe(1);
  await page.goBack();
  await server.writeAs('second', '看到了吗？');
  await expect(row(page, '周可')).toHaveAccessibleName(/1 通知/);

  await context.setOffline(true);
  for (let opening = 0; opening < 2; opening += 1) {
    await row(page, '周可').click();
    await expect(page.getByTestId('room-view-messages').getByText('看到了吗？')).toBeVisible();
    await page.goBack();
  }
  await expect(row(page, '周可')).toHaveAccessibleName(/1 通知/);
  await context.setOffline(false);
  await expect(row(page, '周可')).not.toHaveAccessibleName(/通知/, { timeout: 40_000 });
  expect(await server.log('POST subscriptions.read')).toHaveLength(2);
});

test('a first start without a server ends well by itself', async ({ page, server }) => {
  await refuse(server, { call: 'GET /api/info', status: 503, body: '<h1>Unavailable</h1>' });
  await page.goto('/');
  await page.getByText('同意并继续').click();
  // Nothing is clicked from here on: the notice has to appear, make way for the login and vanish
  // by itself.
  await expect(page.getByText('服务器繁忙，请稍后再试')).toBeVisible();
  await expect(page.getByText('Halvora号登录')).toBeVisible();
  await expect(page.getByText('服务器繁忙，请稍后再试')).toBeHidden();
});

test('an open room gets what it missed, whatever each call is answered first', async ({ page, server }) => {
  test.setTimeout(180_000);
  await server.writeAs('second', '在吗');
  await signIn(page);
  await row(page, '周可').click();
  const shown = page.getByTestId('room-view-messages');
  await expect(shown.getByText('在吗')).toBeVisible();
  let answer: { status: number; body: string } | undefined;
  const answered = new Set<string>();
  await page.route(/\/api\/v1\//, (route) => {
    // The key is method and path without the query, such as `GET/api/v1/chat.syncMessages`. The
    // first call under a key gets the failure and later ones go through; while `answer` is unset,
    // as during the setup, nothing is held back.
    const call = route.request().method() + new URL(route.request().url()).pathname;
    if (!answer || answered.has(call)) return route.continue();
    answered.add(call);
    return route.fulfill(answer);
  });
  const failures = [
    { status: 500, body: '{"success":false}' },
    { status: 429, body: '{"success":false}' },
    { status: 200, body: '<html></html>' },
  ];
  for (const failure of failures) {
    await server.control('POST', 'sockets', { action: 'down' });
    // The status in the text, as in `一 500`, keeps one round from finding the messages of another.
    const texts = ['一', '二', '三'].map((text) => `${text} ${failure.status}`);
    for (const text of texts) await server.writeAs('second', text);
    answered.clear();
    answer = failure;
    await server.control('POST', 'sockets', { action: 'restore' });
    for (const text of texts) await expect(shown.getByText(text)).toBeVisible({ timeout: 30_000 });
    // Shows that the failure did strike the call that fetches missed messages; otherwise the round
    // would pass without having tested it.
    expect(answered).toContain('GET/api/v1/chat.syncMessages');
    await expect(page.getByTestId('status-strip')).toHaveCount(0);
  }
});
