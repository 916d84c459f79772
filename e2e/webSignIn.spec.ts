/*
 * Drives the web app through logins that pass through a second window, against a chat server whose
 * settings and answers the tests can change. A test opens a login screen, presses a button that
 * opens the window, picks a user there and checks what the app shows. Others bring in an answer
 * that comes late or belongs to another request, and check that it changes nothing. The last two
 * look at a refused login and at the picture on the workspace's card.
 */
import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { accept, expectUser, typePassword } from './signIn';

const openForm = (page: Page) => page.getByText('Halvora号登录').click();
const openCard = (page: Page) => page.getByText('您的工作区').click();

async function pressForWindow(page: Page, name: string): Promise<Page> {
  // The wait begins before the click, since a window that opens during the click would otherwise
  // be missed.
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name }).click();
  return opened;
}

const providers = [
  { kind: 'OAuth', open: openForm, button: '栖木通行证' },
  { kind: 'SAML', open: openForm, button: '企业帐号登录' },
  { kind: 'CAS', open: openForm, button: '统一身份认证' },
  { kind: 'iframe', open: openCard, button: '登录', settings: { Accounts_iframe_enabled: true } },
];

for (const { kind, open, button, settings = {} } of providers) {
  test(`a sign-in by ${kind} leads inside, and its cookies are asked about at the end`, async ({
    page,
    server,
  }) => {
    await server.control('POST', 'settings', settings);
    await accept(page);
    await open(page);
    const opened = await pressForWindow(page, button);
    // With the iframe the users are listed in a frame inside the window, so the click goes through
    // that frame. The closing is still awaited on the window itself.
    const pages = kind === 'iframe' ? opened.frameLocator('iframe') : opened;
    await pages.getByText('second').click();
    await expectUser(page, 'second');
    await expect.poll(() => opened.isClosed()).toBe(true);

    // What was stored of the login still says so after a start.
    await page.reload();
    await expectUser(page, 'second');
    await page.getByTestId('sidebar-logout').click();
    await page.getByRole('dialog').getByRole('button', { name: '退出登录' }).click();
    await page.getByText('否，保留 cookies').click();
    await expect(page.getByText('本机号码一键登录')).toBeVisible();
  });
}

test('a sign-in is finished although the app has ended meanwhile', async ({ page }) => {
  await accept(page);
  await openForm(page);
  const opened = await pressForWindow(page, '栖木通行证');
  await opened.getByText('second').waitFor();
  // The users are on show before the app's page goes. With its opener gone the window has to
  // finish the login itself, which is why the user is looked for there.
  await page.close();
  await opened.getByText('second').click();
  await expectUser(opened, 'second');
});

test('an answer that comes after another login changes nothing', async ({ page }) => {
  await accept(page);
  await openForm(page);
  const opened = await pressForWindow(page, '栖木通行证');
  await opened.getByText('second').waitFor();
  await typePassword(page, 'demo');
  await page.getByTestId('room-list-view').waitFor();
  await opened.getByText('second').click();
  await expect.poll(() => opened.isClosed()).toBe(true);
  // Nothing on show marks that an answer was ignored. Without the pause the check could pass
  // before a wrong change of user had time to appear.
  await page.waitForTimeout(1000);
  await expectUser(page, 'demo');
});

/** A genuine answer of the chat server, but to a request that somebody else has made. */
async function getForeignAnswer(page: Page, { url }: ChatServer) {
  const state = btoa(JSON.stringify({ loginStyle: 'popup', credentialToken: 'of-somebody-else' }));
  // The same server under another host name, and so another origin: localhost:3000 becomes
  // id.localhost:3000.
  const provider = url.replace('localhost', 'id.localhost');
  await page.goto(`${provider}/oauth/authorize?redirect_uri=${url}/_oauth/pass&state=${state}`);
  await page.getByText('admin').click();
  await page.waitForURL(/credentialSecret/);
  // The answer stands as encoded JSON behind the '#', which slice(1) drops before decoding.
  return { type: 'oauth', ...JSON.parse(decodeURIComponent(new URL(page.url()).hash.slice(1))) };
}

const intruders = [
  {
    name: 'a page of another origin that names the server',
    async enter(page: Page, { url, control }: ChatServer, answer: string) {
      const forged = `http://elsewhere.localhost/?server=${url}&${answer}`;
      // Set on the context rather than the page, because the request comes from the window that
      // opens later.
      await page.context().route('http://elsewhere.localhost/**', (route) =>
        route.fulfill({
          contentType: 'text/html',
          body: `<script>opener?.postMessage({ event: 'login-with-token', loginToken: 'forged' }, '*');
            location = '${url}/sign-in.html?${answer}';</script>`,
        }),
      );
      await control('POST', 'settings', { Accounts_iframe_enabled: true });
      await page.reload();
      await openCard(page);
      const opened = await pressForWindow(page, '登录');
      await opened.frameLocator('iframe').getByText('second').waitFor();
      // The same window moves on, so the app's page is still the opener to which the script posts.
      await opened.goto(forged);
      // The answer has nobody waiting for it, so the app starts with it there.
      await expect(opened.getByText('本机号码一键登录')).toBeVisible();
      return opened;
    },
  },
  {
    name: 'a link that nobody asked for',
    async enter(page: Page, _: ChatServer, answer: string) {
      await page.goto(`/auth?${answer}`);
      await expect(page.getByText('本机号码一键登录')).toBeVisible();
      return page;
    },
  },
];

for (const { name, enter } of intruders) {
  test(`${name} logs nobody in`, async ({ page, server }) => {
    const answer = await getForeignAnswer(page, server);
    await accept(page);
    const entered = await enter(page, server, `${new URLSearchParams(answer)}`);
    await page.waitForTimeout(1000);
    // The log shows an attempt to log in even if the server refused it, which the room list alone
    // would not tell.
    expect((await server.log()).map(({ call }) => call)).not.toContain('POST login');
    await expect(entered.getByTestId('room-list-view')).toBeHidden();
  });
}

test('a login that is refused after the sign-in is told', async ({ page, server }) => {
  await accept(page);
  await openForm(page);
  const body = { status: 'error', error: 403, message: 'Unauthorized' };
  // The rule touches the login call alone, so the sign-in in the window still goes through and the
  // refusal comes after it.
  await server.control('POST', 'rules', { rules: [{ call: 'POST login', status: 401, body }] });
  const opened = await pressForWindow(page, '栖木通行证');
  await opened.getByText('second').click();
  await expect(page.getByText('认证失败！请再试一次')).toBeVisible();
  await expect(page.getByTestId('login-view-submit')).not.toHaveAttribute('aria-busy', 'true');
});

test("the workspace's card shows a letter for a picture that can't be loaded", async ({ page, server }) => {
  await accept(page);
  await openCard(page);
  await expect(page.getByText('栖木家居')).toBeVisible();
  await expect(page.getByTestId('server-avatar').locator('img')).toBeVisible();

  await server.control('POST', 'settings', { Assets_favicon_512: { url: 'gone.svg', defaultUrl: '' } });
  await page.reload();
  await openCard(page);
  await expect(page.getByTestId('server-avatar-initial')).toHaveText('l');
});
