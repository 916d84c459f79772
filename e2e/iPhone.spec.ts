/*
 * Checks on a page with an iPhone's user agent that the layout makes way for the keyboard, stays
 * put under a pinch, and lets a double tap select text in a field alone. No real keyboard appears:
 * `see` puts the sizes that a browser would report into `visualViewport` and fires its resize
 * event. `end` then measures where an element's lower edge has come to lie.
 */
import { devices } from '@playwright/test';

import { expect, test } from './fixtures';
import { composer, openRoom } from './room';
import { signIn, typePassword } from './signIn';

const HEIGHT = 844;
const KEYBOARD = 336;

test.use({ userAgent: devices['iPhone 15'].userAgent, isMobile: true });

test('the keyboard and two fingers leave the page where it is', async ({ page }) => {
  /** As browsers tell of it there: what the keyboard leaves of the page, and how large fingers have made it. */
  const see = (height: number, zoom = 1) =>
    page.evaluate(
      ([height, zoom]) => {
        // A zoom shrinks what is visible: `see(844, 2)` reports a height of 422 and a scale of 2,
        // while `see(508)` stands for an open keyboard.
        const size = { width: innerWidth / zoom!, height: height! / zoom!, scale: zoom! };
        // Own properties hide the getters of the prototype. They must be configurable, or the next
        // call of `see` could not define them again.
        for (const [name, value] of Object.entries(size))
          Object.defineProperty(visualViewport, name, { value, configurable: true });
        visualViewport!.dispatchEvent(new Event('resize'));
      },
      [height, zoom],
    );
  const end = async (part = composer(page)) => {
    const { y, height } = (await part.boundingBox())!;
    return y + height;
  };
  await page.goto('/');
  const dialog = page.locator('[aria-modal]');
  await dialog.waitFor();
  await see(HEIGHT - KEYBOARD);
  expect(await end(dialog)).toBe(HEIGHT - KEYBOARD);

  await see(HEIGHT);
  await page.getByText('同意并继续').click();
  await page.getByText('Halvora号登录').click();
  const password = page.getByTestId('login-view-password');
  await password.tap();
  // Shows that the field does lie below 508, where the keyboard will begin. Otherwise the check
  // after it would prove nothing.
  expect(await end(password)).toBeGreaterThan(HEIGHT - KEYBOARD);
  await see(HEIGHT - KEYBOARD);
  await expect.poll(() => end(password)).toBeLessThan(HEIGHT - KEYBOARD);
  await typePassword(page, 'demo');

  await see(HEIGHT);
  await openRoom(page, '周可');
  const atRest = await end();
  await see(HEIGHT, 2);
  // Only 422 pixels are visible now, but times the scale of 2 that is the full 844, so the
  // composer must not take it for a keyboard.
  expect(await end()).toBe(atRest);

  await composer(page).tap();
  await see(HEIGHT - KEYBOARD);
  await expect.poll(() => end()).toBe(atRest - KEYBOARD);
  await see(HEIGHT);
  await expect.poll(() => end()).toBe(atRest);
});

test('a finger selects what one has typed, not what one presses', async ({ page }) => {
  const selected = () => page.evaluate(() => String(getSelection()));
  await signIn(page);
  await openRoom(page, '周可');
  await page.getByText('五分钟').dblclick();
  expect(await selected()).toBe('');
  await composer(page).fill('五分钟');
  await composer(page).dblclick();
  expect(await selected()).not.toBe('');
});
