import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { signIn } from './signIn';

const openDrawer = (page: Page) => page.getByTestId('rooms-list-view-sidebar').click();

test('a new picture and name are saved in one go, and what is refused stays to be mended', async ({
  page,
  server,
}) => {
  await signIn(page);
  await page.getByRole('button', { name: '我的' }).click();
  await page.getByText('个人资料').filter({ visible: true }).click();
  const save = page.getByTestId('profile-view-submit');
  await expect(save).toBeDisabled();

  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('profile-view-avatar').getByRole('button').click();
  await (await chooser).setFiles('app/static/images/logo.png');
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
  const { user } = await server.control<{ user: object }>('POST', 'act', {
    as: 'second',
    call: 'GET users.info',
    params: { username: 'demo' },
  });
  expect(user).toMatchObject({ name: '林小舟', customFields: { company: '晨雾' } });
  await page.goBack();
  await expect(page.getByTestId('userInfo-view').getByText('林小舟')).toBeVisible();
});

test('a status with a few words shows in the drawer and to others', async ({ page, browser, server }) => {
  await signIn(page);
  const other = await (await browser.newContext({ baseURL: server.url, locale: 'zh-CN' })).newPage();
  await signIn(other, 'second');

  await openDrawer(page);
  await page.getByTestId('sidebar-custom-status').click();
  const entry = page.getByTestId('status-view-busy');
  const glyph = (await entry.textContent())![0]!;
  await entry.click();
  await expect(page.getByTestId('status-view-current-busy')).toBeVisible();
  await page.getByTestId('status-view-input').fill('赶方案');
  await page.getByTestId('status-view-submit').click();
  await expect(page.getByTestId('sidebar-custom-status')).toHaveText(/赶方案/);
  await expect(other.getByTestId('rooms-list-view-item-林晓舟')).toContainText(glyph);
  await other.context().close();
});
