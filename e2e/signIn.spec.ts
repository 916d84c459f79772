/*
 * Walks through the ways into the app and out again: password, phone code, one click with a new
 * number, a second factor, a session that lives through a reload or an outage, and the logout. The
 * tests act on the page, and several compare that with the calls in the server's log. Control
 * rules, intercepted routes and sockets taken down bring about the failures. Where a test clears
 * the log, it does so before the step it watches, so that earlier calls can't satisfy the check.
 */
import { expect, test } from './fixtures';
import { accept, expectUser, signIn, typePassword } from './signIn';

test('a password lets the user in, and a reload needs none', async ({ page, server }) => {
  await signIn(page);
  const calls = (await server.log()).map(({ call }) => call);
  const expected = ['GET /api/info', 'GET settings.oauth', 'POST login', 'method login'];
  // The filter keeps order and repeats, so a second POST login would give five entries and fail.
  // Calls outside the list don't matter.
  expect(calls.filter((call) => expected.includes(call))).toEqual(expected);

  await server.control('DELETE', 'log');
  await page.reload();
  await expectUser(page, 'demo');
  await expect.poll(async () => (await server.log()).map(({ call }) => call)).toContain('method login');
});

test('a wrong password is told each time and the form keeps its entries', async ({ page, server }) => {
  await accept(page);
  await page.getByText('Halvora号登录').click();
  // The notice is closed after each try, so the second round shows that it comes up anew and that
  // the form still works.
  for (let attempt = 0; attempt < 2; attempt++) {
    await typePassword(page, 'demo', 'wrong');
    await expect(page.getByText('认证失败！请再试一次')).toBeVisible();
    await page.getByText('OK', { exact: true }).click();
    await expect(page.getByTestId('login-view-email')).toHaveValue('demo');
  }

  // The password is right this time, so the form has to blame the network and not the entries.
  await server.control('POST', 'sockets', { action: 'down' });
  await typePassword(page, 'demo');
  await expect(page.getByText('网络异常')).toBeVisible();
  await server.control('POST', 'sockets', { action: 'restore' });
});

test('a login form that did not load comes with another try', async ({ page, server }) => {
  // A count of 100 leaves room for repeated tries by the app, so that the form stays away until
  // the rule is deleted.
  await server.control('POST', 'rules', {
    rules: [{ call: 'GET settings.public', status: 502, times: 100 }],
  });
  await accept(page);
  await page.getByText('Halvora号登录').click();
  await expect(page.getByText('重试')).toBeVisible();
  await server.control('DELETE', 'rules');
  await page.getByText('重试').click();
  await typePassword(page, 'demo');
  // With a preview, which is a matter of settings too.
  await expect(page.getByTestId('room-list-view').getByText('可以', { exact: true })).toBeVisible();
});

test('a login stands also where the buttons of other services did not load', async ({ page }) => {
  const code = /ServiceButtons.*\.js/;
  await page.route(code, (route) => route.abort());
  await accept(page);
  await page.getByText('Halvora号登录').click();
  const retry = page.getByTestId('screen-retry');
  await expect(retry).toBeVisible();
  // The form takes input while the buttons beside it are still missing.
  await page.getByTestId('login-view-email').fill('demo');
  await page.unroute(code);
  await retry.click();
  await expect(page.getByTestId('external-logins')).toBeVisible();
  await typePassword(page, 'demo');
  await expect(page.getByTestId('room-list-view')).toBeVisible();
});

test('a phone number and its code let the user in', async ({ page, server }) => {
  await accept(page);
  await page.getByText('手机短信登录').click();
  await page.getByTestId('login-view-email').fill('13800000001');
  await page.getByTestId('mobile-verify-send').click();
  // Matches 100 to 199 seconds, such as 120秒, so the countdown has to be seen near its beginning.
  await expect(page.getByText(/^1\d\d秒$/)).toBeVisible();
  await page.getByTestId('mobile-verify-code').fill('123456');
  await page.keyboard.press('Enter');
  await expectUser(page, 'demo');
  // The log proves that the phone's own call was made, which the user's name alone wouldn't show.
  expect((await server.log()).map(({ call }) => call)).toContain('POST mobile.login');
});

test('one click gives a new number an account, with a name of its own', async ({ page, server }) => {
  await accept(page);
  await page.getByText('本机号码一键登录').click();
  await page.getByRole('dialog').getByText(/登录$/).last().click();
  const name = page.getByTestId('set-username-view-input');
  await name.fill('new.person');
  await page.getByTestId('set-username-view-submit').click();
  await expectUser(page, 'new.person');
  expect(server).toBeTruthy();
});

test("on a real server the browser offers nothing that needs the phone's number", async ({ page }) => {
  await page.route('/', async (route) => {
    const response = await route.fetch();
    // The page differs from the usual one in this missing header alone, and that is enough to take
    // the one-click login away.
    const { 'server-timing': _, ...headers } = response.headers();
    await route.fulfill({ response, headers });
  });
  await accept(page);
  await expect(page.getByRole('button', { name: '手机短信登录' })).toBeVisible();
  await expect(page.getByText('本机号码一键登录')).toBeHidden();
  await page.getByText('立即注册').click();
  await expect(page.getByTestId('register-view-name')).toBeVisible();
});

test('a second factor is asked for, and a wrong one marked', async ({ page }) => {
  await accept(page);
  await page.getByText('Halvora号登录').click();
  await typePassword(page, 'secure');
  const code = page.getByTestId('two-factor-input');
  await code.fill('000000');
  await page.keyboard.press('Enter');
  // A wrong code is cleared from the field. Without waiting for that, the clearing could wipe the
  // next code as well.
  await expect(code).toHaveValue('');
  await code.fill('654321');
  await page.keyboard.press('Enter');
  await expect(page.getByTestId('room-list-view')).toBeVisible();
});

test('a session outlives a server that is away', async ({ page, server }) => {
  await signIn(page);
  await server.control('POST', 'sockets', { action: 'down' });
  await page.reload();
  await expect(page.getByTestId('room-list-view')).toBeVisible();
  await page.waitForTimeout(3000);
  await server.control('DELETE', 'log');
  await server.control('POST', 'sockets', { action: 'restore' });
  // Only logins over the socket count, as they show that the live connection is back.
  const logins = async () =>
    (await server.log()).filter(({ via, call }) => via === 'ddp' && call === 'method login');
  // Thirty seconds allow for pauses between attempts to reconnect.
  await expect.poll(async () => (await logins()).length, { timeout: 30_000 }).toBeGreaterThan(0);
});

test('logging out leaves nothing behind', async ({ page }) => {
  await signIn(page);
  await page.getByTestId('rooms-list-view-sidebar').click();
  await page.getByTestId('sidebar-logout').click();
  await page.getByRole('dialog').getByRole('button', { name: '退出登录' }).click();
  await expect(page.getByText('本机号码一键登录')).toBeVisible();
  // The login screen could be up while a session is still stored. After a reload the app has to go
  // by what its storage holds.
  await page.reload();
  await expect(page.getByText('本机号码一键登录')).toBeVisible();
});
