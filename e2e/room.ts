import type { Page } from '@playwright/test';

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
