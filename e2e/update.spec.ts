import { expect, test } from './fixtures';
import { accept, signIn } from './signIn';

test('a forced update leaves no way round, and a download that broke off can be repeated', async ({
  page,
  server,
}) => {
  await server.control('POST', 'app', { version: '99.0.1', force: true, cuts: 1 });
  await accept(page);
  await expect(page.getByText('检测到最新版本:99.0.1')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByText('稍后再说')).toBeHidden();

  await page.getByText('立即更新').click();
  await expect(page.getByText(/正在下载[1-4]\d%/)).toBeVisible();
  await expect(page.getByText('网络异常')).toBeVisible();
  await expect(page.getByText('稍后再说')).toBeHidden();
  await page.getByText('重试').click();

  const saving = page.waitForEvent('download');
  await page.getByText('立即安装').click();
  expect((await saving).suggestedFilename()).toBe('hlv99.0.1.apk');
});

test('whoever is logged in can leave an update for later', async ({ page, server }) => {
  await signIn(page);
  await server.control('POST', 'app', { version: '99.0.1' });
  // The offer comes once the rooms are there.
  await server.control('POST', 'rules', { rules: [{ call: 'GET /app-version.php', delay: 2000 }] });
  await page.reload();
  await page.getByText('稍后再说').click();
  await expect(page.getByText('立即更新')).toBeHidden();
  await page.getByTestId('rooms-list-view-sidebar').click();
  await expect(page.getByTestId('sidebar-view')).toBeInViewport();
});
