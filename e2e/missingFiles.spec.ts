/*
 * Takes files away from the app while it starts or opens a screen, and checks what the user is
 * offered instead. Routes in the browser answer for the server with a 404, a broken connection or
 * a wrong text, and are lifted or used up where the next try should succeed. Each is set before
 * the load that it is to spoil.
 */
import { expect, test } from './fixtures';
import { accept, signIn, typePassword } from './signIn';

const missing = { status: 404, body: 'Not found' };

test('a start without one of its files loads anew once, and then leaves it to the user', async ({ page }) => {
  // Counts requests, not starts: 1 and 2 belong to the first load, 3 and 4 to the one that the app
  // makes by itself, after which the button stands.
  let starts = 0;
  let isMissing = true;
  await page.route('**/index-*.js', (route) => {
    starts += 1;
    return isMissing ? route.fulfill(missing) : route.fallback();
  });
  await page.goto('/');
  const restart = page.getByRole('button', { name: '重新启动' });
  await expect(restart).toBeVisible();
  // Each start asks twice: the second time in case the browser keeps something else in the file's place.
  expect(starts).toBe(4);

  isMissing = false;
  await restart.click();
  await expect(page.getByText('同意并继续')).toBeVisible();
  // The mark of the reload is gone after a good start, so that a later failure can have a reload
  // of its own.
  expect(await page.evaluate(() => sessionStorage.getItem('loadedAnew'))).toBeNull();
});

test('a start whose database engine is missing does not end at the login', async ({ page }) => {
  await signIn(page);
  await page.route('**/worker-*.js', (route) => route.fulfill(missing), { times: 1 });
  await page.reload();
  await expect(page.getByTestId('room-list-view')).toBeVisible();
});

test('without a network the page stays, and says so', async ({ page }) => {
  const isPage = (address: URL) => address.pathname === '/';
  await page.route('**/index-*.js', (route) => route.abort());
  // The page itself still loads, but when the app asks for the same address by itself, it fails as
  // without a network.
  await page.route(isPage, (route) =>
    route.request().isNavigationRequest() ? route.fallback() : route.abort(),
  );
  await page.goto('/');
  await expect(page.getByText('网络异常')).toBeVisible();
  await page.unrouteAll();
  await page.getByRole('button', { name: '重试' }).click();
  await expect(page.getByText('同意并继续')).toBeVisible();
});

test('a screen that an update has replaced offers a new start', async ({ page }) => {
  await page.route('**/furtherScreens-*.js', (route) => route.fulfill(missing));
  await accept(page);
  await page.getByText('Halvora号登录').click();
  await typePassword(page, 'demo');
  await page.getByText('周可').first().click();
  await expect(page.getByTestId('screen-retry')).toHaveText(/重试/);

  await page.route('/', async (route) => {
    const answer = await route.fetch();
    // The first index name is swapped, such as index-AbC12.js for index-0a1b2c.js, so the page
    // names another start file than the one running. Status and headers stay.
    await route.fulfill({
      response: answer,
      body: (await answer.text()).replace(/index-\w+/, 'index-0a1b2c'),
    });
  });
  await page.getByTestId('screen-retry').click();
  await expect(page.getByTestId('screen-restart')).toHaveText(/应用已更新/);
});

test('a screen that came as no script offers a new start, which has it', async ({ page, pageErrors }) => {
  await signIn(page);
  // fulfill answers with 200 unless told otherwise, so the failure shows when the text is parsed,
  // as the SyntaxError below.
  await page.route('**/furtherScreens-*.js', (route) => route.fulfill({ body: '<p>Not here</p>' }), {
    times: 1,
  });
  await page.reload();
  await page.getByTestId('rooms-list-view-item-周可').click();
  await page.getByTestId('screen-restart').click();
  await page.getByTestId('rooms-list-view-item-周可').click();
  await expect(page.getByTestId('messagebox-input')).toBeVisible();
  expect(pageErrors.splice(0)).toEqual([expect.stringContaining('SyntaxError')]);
});

for (const [lack, take, text] of [
  ['the file handles of a newer one', () => void (CSS.supports = () => false), '请更新浏览器'],
  ['WebAssembly', () => void Reflect.deleteProperty(window, 'WebAssembly'), /WebAssembly/],
] as const) {
  test(`a browser without ${lack} is told so, and starts nothing`, async ({ page, pageErrors }) => {
    // Runs before any script of the page, so the app's first look already finds the lack.
    await page.addInitScript(take);
    await page.goto('/');
    await expect(page.getByText(text)).toBeVisible();
    await expect(page.locator('#root')).toBeEmpty();
    // The app's files are refused.
    expect(pageErrors.splice(0)).toContainEqual(expect.stringContaining("script-src 'none'"));
  });
}
