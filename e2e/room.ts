import { expect, type Page } from '@playwright/test';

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

/** Chooses from the menu of a message. */
export async function choose(page: Page, name: string) {
  // The menu opens halfway and grows as it is scrolled, and a press in the midst of that belongs to the scrolling.
  await page.getByRole('menuitem').first().hover();
  await page.mouse.wheel(0, 500);
  await expect(page.getByTestId('action-sheet')).toBeInViewport({ ratio: 0.99 });
  await page.getByRole('menuitem', { name, exact: true }).click();
}
