import { expect, type Locator, type Page } from '@playwright/test';

/** Where one writes: in a room or a thread. */
export const composer = (page: Page) => page.getByTestId(/^messagebox-input/).filter({ visible: true });

/** Opens a room that the list shows. */
export async function openRoom(page: Page, name: string) {
  await page.getByTestId(`rooms-list-view-item-${name}`).filter({ visible: true }).click();
  await composer(page).waitFor();
}

export async function sendText(page: Page, text: string) {
  await composer(page).fill(text);
  await page.getByTestId('messagebox-send-message').filter({ visible: true }).click();
}

type File = { name: string; mimeType: string; buffer: Buffer };

/** Chooses files by "+", which then wait to be sent. */
export async function attach(page: Page, way: 'library' | 'file', ...files: File[]) {
  await page.getByTestId('messagebox-actions').filter({ visible: true }).click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId(`messagebox-attach-${way}`).filter({ visible: true }).click();
  await (await chooser).setFiles(files);
}

/** Chooses from the menu of a message. */
export async function choose(page: Page, name: string) {
  // The menu opens halfway and grows as it is scrolled, and a press in the midst of that belongs to the scrolling.
  await page.getByRole('menuitem').first().hover();
  await page.mouse.wheel(0, 500);
  await expect(page.getByTestId('action-sheet')).toBeInViewport({ ratio: 0.99 });
  await page.getByRole('menuitem', { name, exact: true }).click();
}

/** Pulls a row aside, to the right or with a negative distance to the left. */
export async function swipe(page: Page, target: Locator, distance: number) {
  // Not before it has come to rest.
  await target.click({ trial: true });
  const { x, y, width, height } = (await target.boundingBox())!;
  const from = x + width / 2;
  await page.mouse.move(from, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(from + distance, y + height / 2, { steps: 8 });
  await page.mouse.up();
}

/** Pulls a row aside, or along "y" a list on, with a finger that is lifted in the midst of the movement. */
export async function flick(page: Page, target: Locator, distance: number, axis: 'x' | 'y' = 'x') {
  const { x, y, width, height } = (await target.boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  const middle = { x: x + width / 2, y: y + height / 2 };
  const place = (part: number) => ({ ...middle, [axis]: middle[axis] + distance * part });
  await touch('touchStart', place(0));
  for (const part of [0.2, 0.4, 0.6, 0.8, 1]) await touch('touchMove', place(part));
  await touch('touchEnd');
}

/** Lays a finger on something until what that opens is there, or has happened, and lifts it. No finger lies quite still. */
export async function hold(page: Page, target: Locator, opened: Locator | (() => Promise<void>)) {
  const { x, y, width, height } = (await target.boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  const middle = { x: x + width / 2, y: y + height / 2 };
  await touch('touchStart', middle);
  await touch('touchMove', { ...middle, y: middle.y + 1 });
  await (typeof opened === 'function' ? opened() : expect(opened).toBeInViewport({ ratio: 1 }));
  await touch('touchEnd');
}
