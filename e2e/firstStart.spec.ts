/*
 * Follows the consent shown at the first start: given, it outlasts a reload; refused, it is asked
 * for again. The last test checks that the background follows the system's colour scheme.
 */
import { expect, test } from './fixtures';

const consent = '- 用户隐私政策 -';

test('a new user reads the terms, consents once, and is not asked again', async ({
  page,
  context,
  server,
}) => {
  await page.goto('/');
  await expect(page.getByText(consent)).toBeVisible();

  // The new tab may open during the click, so waiting for it starts earlier.
  const opened = context.waitForEvent('page');
  await page.getByText('《隐私政策》').click();
  const terms = await opened;
  await expect(terms).toHaveURL(`${server.url}/assertion/privacy.html`);
  // Reading the terms is not yet consent.
  await expect(page.getByText(consent)).toBeVisible();

  await page.getByText('同意并继续').click();
  await expect(page.getByText(consent)).toBeHidden();
  await expect(page.getByText('本机号码一键登录')).toBeVisible();

  await page.reload();
  // Comes before the check for absence, which an empty page would pass.
  await expect(page.getByText('本机号码一键登录')).toBeVisible();
  await expect(page.getByText(consent)).toBeHidden();
});

test('who refuses the terms can open the app again, and is asked again', async ({ page }) => {
  await page.goto('/');
  await page.getByText('不同意').click();
  await expect(page.getByText(consent)).toBeHidden();

  await page.getByRole('button', { name: '重新打开' }).click();
  await expect(page.getByText(consent)).toBeVisible();
});

test('the colours follow the system at once', async ({ page }) => {
  const background = () => page.evaluate(() => getComputedStyle(document.body).backgroundColor);
  await page.emulateMedia({ colorScheme: 'light' });
  await page.goto('/');
  await expect(page.getByText(consent)).toBeVisible();
  expect(await background()).toBe('rgb(255, 255, 255)');

  await page.emulateMedia({ colorScheme: 'dark' });
  // Polled, as the change reaches the open page without a reload.
  await expect.poll(background).toBe('rgb(0, 0, 0)');
});
