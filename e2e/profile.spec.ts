/*
 * Checks what users set for themselves: profile, status, theme and notifications, and who is
 * offered the administration. Most tests change something on screen and then confirm it from
 * another side: through the server as "second", in another user's browser, or after a reload. Two
 * of them let the server answer late or with an error, to see what the screen shows meanwhile or
 * afterwards. The page is that of "demo", whose name is 林晓舟 until the first test changes it.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { signIn, signInElsewhere } from './signIn';

const openDrawer = (page: Page) => page.getByTestId('rooms-list-view-sidebar').click();

test('a new picture and name are saved in one go, and what is refused stays to be mended', async ({
  page,
  server,
}) => {
  await signIn(page);
  await page.getByRole('button', { name: '我的' }).click();
  await page.getByText('个人资料').filter({ visible: true }).click();
  const save = page.getByTestId('profile-view-submit');
  // With nothing changed there is nothing to save; the same is expected again once the save has
  // gone through.
  await expect(save).toBeDisabled();

  // The wait begins before the click, or the chooser could open unnoticed.
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('profile-view-avatar').getByRole('button').click();
  await (await chooser).setFiles('app/static/images/logo.png');
  // A lone space has to count as no name. The refusal must leave the company in its field, so that
  // mending the name is enough for the second attempt.
  await page.getByTestId('profile-view-name').fill(' ');
  await page.getByTestId('profile-view-company').fill('晨雾');
  await save.click();
  await expect(page.getByText('姓名不能为空')).toBeVisible();
  await page.getByText('OK').click();
  await expect(page.getByTestId('profile-view-company')).toHaveValue('晨雾');

  await page.getByTestId('profile-view-name').fill('林小舟');
  await save.click();
  await expect(page.getByText('个人资料保存成功!')).toBeVisible();
  await expect(save).toBeDisabled();
  // Asked as "second", so the answer is what others get to see and not what the page remembers.
  const { user } = await server.act<{ user: object }>('second', 'GET users.info', { username: 'demo' });
  expect(user).toMatchObject({ name: '林小舟', customFields: { company: '晨雾' } });
  await page.goBack();
  await expect(page.getByTestId('userInfo-view').getByText('林小舟')).toBeVisible();
});

test('a status with a few words shows in the drawer and to others', async ({ page, browser, server }) => {
  await signIn(page);
  const other = await signInElsewhere(browser, 'second');

  await openDrawer(page);
  await page.getByTestId('sidebar-custom-status').click();
  const entry = page.getByTestId('status-view-busy');
  // The first character of the entry's text, taken from the screen instead of being written here,
  // and looked for later in the row that the other user sees.
  const glyph = (await entry.textContent())![0]!;
  // Each call that sets a status now takes a second longer, so the words may be typed and sent
  // while the choice of "busy" is still being saved.
  await server.control('POST', 'rules', { rules: [{ call: 'POST users.setStatus', delay: 1000 }] });
  await entry.click();
  await expect(page.getByTestId('status-view-current-busy')).toBeVisible();
  await page.getByTestId('status-view-input').fill('赶方案');
  await page.getByTestId('status-view-submit').click();
  await expect(page.getByTestId('sidebar-custom-status')).toHaveText(/赶方案/);
  const { user } = await server.act<{ user: object }>('second', 'GET users.info', { username: 'demo' });
  expect(user).toMatchObject({ status: 'busy', statusText: '赶方案' });
  await expect(other.getByTestId('rooms-list-view-item-林晓舟')).toContainText(glyph);
  await other.context().close();
});

const openSetting = async (page: Page, name: string) => {
  await page.getByRole('button', { name: '我的' }).click();
  await page.getByTestId('profile-terms-button').click();
  await page.getByTestId('settings-view-list').getByText(name, { exact: true }).click();
};

test('a theme colours the app at once and stays', async ({ page }) => {
  // Reads the colour that the browser really applies, after all style sheets, and in the form
  // `rgb(…)`, with which it is compared.
  const ground = () => page.evaluate(() => getComputedStyle(document.body).backgroundColor);
  const BLACK = 'rgb(0, 0, 0)';
  // Fixed to light, so that black can only come from the choice made in the app and not from the
  // machine that runs the test.
  await page.emulateMedia({ colorScheme: 'light' });
  await signIn(page);
  await openSetting(page, '背景主题');
  await page.getByTestId('theme-view-dark').first().click();
  await expect.poll(ground).toBe(BLACK);
  await page.reload();
  await page.getByTestId('room-list-view').waitFor();
  // Read once and not polled: when the room list stands there after a reload, the theme has to be
  // applied already.
  expect(await ground()).toBe(BLACK);

  await openSetting(page, '背景主题');
  await page.getByTestId('theme-view-automatic').click();
  await expect.poll(ground).not.toBe(BLACK);
  // Nothing is pressed here. With the automatic theme a change of the system's scheme alone must
  // turn the ground black.
  await page.emulateMedia({ colorScheme: 'dark' });
  await expect.poll(ground).toBe(BLACK);
});

test('the account keeps what it wants to be notified of', async ({ page, server }) => {
  await signIn(page);
  await openSetting(page, '通知');
  const choice = page.getByTestId('user-notification-preference-view-alert');
  await choice.click();
  await page.getByText('@提及').click();
  await expect(choice).toHaveText('通知@提及');

  // The label could be right without the server knowing; the reload makes the page fetch or
  // restore the choice.
  await page.reload();
  await openSetting(page, '通知');
  await expect(choice).toHaveText('通知@提及');
  await choice.click();
  // From here on the save fails, so the label must show the earlier choice after the error is
  // closed, not the one just pressed.
  await server.control('POST', 'rules', { rules: [{ call: 'POST users.setPreferences', status: 500 }] });
  await page.getByText('无', { exact: true }).click();
  await page.getByText('OK').click();
  await expect(choice).toHaveText('通知@提及');
});

test('only who runs the workspace finds its administration', async ({ page, browser }) => {
  await signIn(page);
  await openDrawer(page);
  // Waits until the drawer is drawn. Without it, the count of 0 below would also hold for a drawer
  // that is not open yet.
  await expect(page.getByTestId('sidebar-logout')).toBeVisible();
  await expect(page.getByTestId('sidebar-admin')).toHaveCount(0);

  const other = await signInElsewhere(browser, 'admin');
  await openDrawer(other);
  // The administration opens as a page of its own, with its own login, and is caught by a wait
  // that starts before the click.
  const opened = other.context().waitForEvent('page');
  await other.getByTestId('sidebar-admin').click();
  const administration = await opened;
  await administration.getByLabel('用户名').fill('admin');
  await administration.getByLabel('密码').fill('halvora-demo');
  await administration.getByRole('button', { name: '登录' }).click();
  await expect(administration.getByText('服务器版本')).toBeVisible();
  await other.context().close();
});
