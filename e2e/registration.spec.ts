/*
 * Takes a newcomer through registration twice in one page: first with a number that is refused,
 * then with one that is accepted. Both attempts run through the same helper, which starts at the
 * choice of registering by text message, so after the refusal the page has to go back there before
 * the second one.
 */
import { expect, test } from './fixtures';
import { accept, expectUser } from './signIn';

test('a newcomer registers with a code and is inside; a number that has an account is refused', async ({
  page,
}) => {
  await accept(page);
  await page.getByText('立即注册').click();

  const register = async (mobile: string) => {
    await page.getByText('手机短信注册').click();
    await page.getByTestId('mobile-verify-mobile').fill(mobile);
    await page.getByTestId('mobile-verify-send').click();
    await expect(page.getByText('短信发送成功')).toBeVisible();
    await page.getByText('OK', { exact: true }).click();
    await page.getByTestId('mobile-verify-code').fill('123456');
    await page.getByTestId('register-view-name').fill('Wang Xin');
    await page.getByTestId('register-view-password').fill('a new secret');
    await page.getByTestId('register-view-password-confirm').fill('a new secret');
    await page.keyboard.press('Enter');
  };
  await register('13800000001');
  await expect(page.getByText('该手机号已注册，请直接登录')).toBeVisible();
  await page.getByText('OK', { exact: true }).click();
  await expect(page.getByTestId('register-view-name')).toHaveValue('Wang Xin');

  await page.goBack();
  // What the browser is given to save: the name that the server chose, not the one that people see.
  const offered = page.evaluate(
    () =>
      new Promise((resolve) => {
        // The values are read while the submit event is under way, before the page moves on from
        // the form.
        document.addEventListener('submit', ({ target }) =>
          resolve([...(target as Element).querySelectorAll('input')].map(({ value }) => value)),
        );
      }),
  );
  // The promise above is left unawaited until this is done, since it settles on the submit caused
  // here.
  await register('13912345678');
  await page.getByTestId('room-list-view').waitFor();
  expect(await offered).toEqual(['wang.xin', 'a new secret']);
  await expectUser(page, 'wang.xin');
});
