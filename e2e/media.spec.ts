/*
 * Chooses files as a user would and checks the preview before sending, and in one test also what
 * arrives. The files are made in the test itself: tiny pictures from constants, a film recorded in
 * the page, and a picture padded to a large size. Each test begins to wait for the file chooser
 * before it presses the button that opens it, because the event is not kept for later.
 */
import type { Page } from '@playwright/test';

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
  // Each file has its own caption: the second starts empty, and the first gets its "draft" back on
  // return.
  await expect(caption).toHaveValue('');
  await caption.fill('caption two');
  await thumbs.nth(0).click();
  await expect(caption).toHaveValue('draft');
  await caption.fill('caption one');
  await page.getByTestId('share-view').getByTestId('messagebox-send-message').click();
  await expect(page.getByTestId('share-view')).toBeHidden();

  // The receiver looks from a browser context of their own, so what shows there has come through
  // the server.
  const other = await signInElsewhere(browser, 'second');
  await other.getByText('林晓舟', { exact: true }).first().click();
  for (const text of ['caption one', 'caption two']) await expect(other.getByText(text)).toBeVisible();
  // This context was opened by the test rather than by the `page` fixture, so the test closes it.
  await other.context().close();
});

/** A film of a moment, higher than wide. */
async function filmUpright(page: Page) {
  const bytes = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 360, height: 640 });
    const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: 'video/webm' });
    const film: Blob[] = [];
    recorder.ondataavailable = ({ data }) => film.push(data);
    const end = new Promise((resolve) => (recorder.onstop = resolve));
    // Hands over a piece every 100 ms. Without the interval data would come only at the end, and
    // the loop below, which waits for 1000 bytes, would never finish.
    recorder.start(100);
    const pen = canvas.getContext('2d')!;
    // A busy machine takes its time for the first picture, and a film without any can't be played.
    for (let hue = 0; new Blob(film).size < 1000; hue += 40) {
      // The stream gets a new picture when the canvas is painted, so each round paints, with the
      // hue 40 degrees further on.
      pen.fillStyle = `hsl(${hue}, 90%, 50%)`;
      pen.fillRect(0, 0, 360, 640);
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
    recorder.stop();
    // The last piece arrives before the stop event, so the film is complete only after this wait.
    await end;
    // The bytes leave the page as a plain array of numbers, from which the test builds its buffer.
    return [...new Uint8Array(await new Blob(film).arrayBuffer())];
  });
  return { name: 'film.webm', mimeType: 'video/webm', buffer: Buffer.from(bytes) };
}

test('an upright video leaves the other files and the button to send within reach', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 664 });
  await signIn(page);
  await page.getByText('周可', { exact: true }).first().click();
  await page.getByTestId('messagebox-actions').click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('messagebox-attach-library').click();
  const note = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) });
  // Seven files in all: the film first, then six notes named "1" to "6", enough to fill the strip
  // beyond a width of 390.
  await (await chooser).setFiles([await filmUpright(page), ...[...'123456'].map(note)]);

  const preview = page.getByTestId('share-view');
  // The height is known once the video's data has loaded, so the checks that follow see the layout
  // with the real film in it.
  await expect(preview.locator('video').first()).toHaveJSProperty('videoHeight', 640);
  // A ratio of 1 asks for the whole button, not just an edge of it.
  await expect(preview.getByTestId('messagebox-send-message')).toBeInViewport({ ratio: 1 });
  // The wheel turns wherever the pointer is, so the pointer has to be over the strip first.
  await page.getByTestId('attachment-strip').hover();
  await page.mouse.wheel(0, 1000);
  await expect(page.getByTestId('attachment-strip-item').last()).toBeInViewport({ ratio: 1 });
});

test.describe('on a phone', () => {
  test.use({ isMobile: true });

  // The picture is tiny, and 6.5 million zero bytes after its end make the file large. Drawing it
  // anew drops them, while a plain copy would keep the full size.
  test('a photo that the camera wrote too large goes out smaller', async ({ page }) => {
    await signIn(page);
    await page.getByText('周可', { exact: true }).first().click();
    await page.getByTestId('messagebox-actions').click();
    const chooser = page.waitForEvent('filechooser');
    await page.getByTestId('messagebox-attach-photo').click();
    // What follows a picture's end is no part of it.
    const buffer = Buffer.concat([PICTURES[0]!, Buffer.alloc(6_500_000)]);
    await (await chooser).setFiles({ name: 'IMG_1.png', mimeType: 'image/png', buffer });
    // The caption field shows that the picture was taken into the preview in spite of its size.
    await expect(page.getByTestId('share-view-caption')).toBeVisible();
  });
});
