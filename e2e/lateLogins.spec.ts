/*
 * Begins a login whose answer comes late, gives it up, logs in as somebody else, and checks that
 * the late answer changes nothing for the new user. The table `ways` supplies the kinds of login,
 * and one loop makes a test of each. A last test covers two pages of one browser context, where a
 * code is entered after the other page has logged in. The server's log shows in both cases what
 * the abandoned session still did.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { accept, expectUser, typePassword } from './signIn';

const DELAY = 3000;

type Way = {
  name: string;
  /** The call whose answer comes late. */
  call: string;
  /**
   * Ends as soon as the call has been set off, without waiting for its answer, so that the test
   * can leave in between.
   */
  begin(page: Page): Promise<void>;
};

const openForm = (page: Page) => page.getByText('Halvora号登录').click();

const ways: Way[] = [
  {
    name: 'a password and a code',
    call: 'POST login',
    async begin(page) {
      await openForm(page);
      await typePassword(page, 'secure');
    },
  },
  {
    name: 'a registration',
    call: 'POST users.registerByMobile',
    async begin(page) {
      await page.getByText('立即注册').click();
      await page.getByText('手机短信注册').click();
      await page.getByTestId('mobile-verify-mobile').fill('13912345678');
      await page.getByTestId('mobile-verify-send').click();
      await page.getByText('OK', { exact: true }).click();
      await page.getByTestId('mobile-verify-code').fill('123456');
      await page.getByTestId('register-view-name').fill('Wang Xin');
      await page.getByTestId('register-view-password').fill('a new secret');
      await page.getByTestId('register-view-password-confirm').fill('a new secret');
      await page.keyboard.press('Enter');
    },
  },
  {
    name: "another service's window",
    call: 'POST login',
    async begin(page) {
      await openForm(page);
      // The wait for the window starts before the click that opens it, or the event could be
      // missed.
      const opened = page.waitForEvent('popup');
      await page.getByRole('button', { name: '栖木通行证' }).click();
      await (await opened).getByText('admin').click();
    },
  },
];

for (const { name, call, begin } of ways) {
  test(`${name} that nobody waits for any more leaves the next one inside`, async ({ page, server }) => {
    await accept(page);
    // The rule has no limit, so where `call` is `POST login` the second user's login is slowed as
    // well.
    await server.control('POST', 'rules', { rules: [{ call, delay: DELAY }] });
    await begin(page);
    // Going back too early would prove nothing: the server must have received the call first.
    await expect.poll(async () => (await server.log(call)).length).toBe(1);
    await page.goBack();
    // The ways lie one or two screens deep, so a second step back is taken only if the login
    // button is not there yet.
    if (!(await page.getByText('Halvora号登录').isVisible())) await page.goBack();
    await openForm(page);
    await typePassword(page, 'second');
    await page.getByTestId('room-list-view').waitFor();
    // From here on the log holds only what happens after the second user is inside.
    await server.control('DELETE', 'log');

    // The late call was sent before this wait, so its delay has run out by the end, with a second
    // left for the app to react.
    await page.waitForTimeout(DELAY + 1000);
    await expect(page.getByRole('dialog').or(page.getByRole('alert'))).toHaveCount(0);
    await expectUser(page, 'second');
    // The late login's own session is ended, since nobody uses it.
    const others = (await server.log()).filter(({ user }) => user && user !== 'second');
    expect(others.filter(({ call }) => call !== 'POST logout')).toEqual([]);
  });
}

test('a code that is entered after somebody else has come in by another page lets nobody in', async ({
  page,
  context,
  server,
}) => {
  await accept(page);
  await openForm(page);
  await typePassword(page, 'secure');
  const code = page.getByTestId('two-factor-input');
  await code.waitFor();
  // A page of the same context shares its storage, so this login also concerns the page that still
  // asks for the code.
  const beside = await context.newPage();
  await beside.goto('/');
  await openForm(beside);
  await typePassword(beside, 'second');
  await beside.getByTestId('room-list-view').waitFor();

  await code.fill('654321');
  await page.keyboard.press('Enter');
  await expectUser(page, 'second');
  await expectUser(beside, 'second');
  const others = (await server.log()).filter(({ user }) => user && user !== 'second');
  // The whole list is compared: the code's session may make one call, the one that ends it.
  expect(others.map(({ user, call }) => `${user} ${call}`)).toEqual(['secure POST logout']);
});
