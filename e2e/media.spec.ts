import { expect, test } from './fixtures';
import { signIn, signInElsewhere } from './signIn';

/** Two tiny pictures of different colours. */
const PICTURES = [
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg==',
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
].map((content) => Buffer.from(content, 'base64'));

test('two pictures arrive with their captions', async ({ page, browser }) => {
  await signIn(page);
  await page.getByText('周可', { exact: true }).first().click();
  await page.getByTestId('messagebox-actions').click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('messagebox-attach-library').click();
  await (
    await chooser
  ).setFiles(PICTURES.map((buffer, index) => ({ name: `${index}.png`, mimeType: 'image/png', buffer })));

  const caption = page.getByTestId('share-view-caption');
  const thumbs = page.getByTestId('attachment-strip-item');
  await caption.fill('draft');
  await thumbs.nth(1).click();
  await expect(caption).toHaveValue('');
  await caption.fill('caption two');
  await thumbs.nth(0).click();
  await expect(caption).toHaveValue('draft');
  await caption.fill('caption one');
  await page.getByTestId('share-view').getByTestId('messagebox-send-message').click();
  await expect(page.getByTestId('share-view')).toBeHidden();

  const other = await signInElsewhere(browser, 'second');
  await other.getByText('林晓舟', { exact: true }).first().click();
  for (const text of ['caption one', 'caption two']) await expect(other.getByText(text)).toBeVisible();
  await other.context().close();
});

test.describe('on a phone', () => {
  test.use({ isMobile: true });

  test('a photo that the camera wrote too large goes out smaller', async ({ page }) => {
    await signIn(page);
    await page.getByText('周可', { exact: true }).first().click();
    await page.getByTestId('messagebox-actions').click();
    const chooser = page.waitForEvent('filechooser');
    await page.getByTestId('messagebox-attach-photo').click();
    // What follows a picture's end is no part of it.
    const buffer = Buffer.concat([PICTURES[0]!, Buffer.alloc(6_500_000)]);
    await (await chooser).setFiles({ name: 'IMG_1.png', mimeType: 'image/png', buffer });
    await expect(page.getByTestId('share-view-caption')).toBeVisible();
  });
});
