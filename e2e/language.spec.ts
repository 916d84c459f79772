import { expect, test } from './fixtures';
import { signIn } from './signIn';

test('a language chosen elsewhere changes the screens where they stand', async ({ page, server }) => {
  await signIn(page);
  await server.control('POST', 'act', {
    as: 'demo',
    call: 'POST users.setPreferences',
    params: { data: { language: 'zh-TW' } },
  });
  // The server tells the language with the login, long after the stored rooms show.
  await server.control('POST', 'rules', { rules: [{ call: 'POST login', delay: 4000 }] });
  const table = page.waitForResponse(/secondChinese/);
  await page.reload();
  await page.getByTestId('rooms-list-view-item-周可').filter({ visible: true }).click();
  const input = page.getByTestId('messagebox-input');
  await input.fill('半句话');
  await table;

  await page.getByText('下班走吗？地铁站见').click({ button: 'right' });
  await expect(page.getByRole('menuitem', { name: '回复讨论串' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(input).toHaveValue('半句话');
  await page.getByTestId('header-back').click();
  await page.getByTestId('rooms-list-view-sidebar').click();
  await expect(page.getByTestId('sidebar-logout')).toContainText('登出');
});
