import { expect, type Locator, type Page } from '@playwright/test';

import { pictures } from '../server/seeds/pictures';
import { attach, choose, composer, hold, sendText } from './room';

// What one does in a room besides reading it.

const KEYBOARD = 300;

const press = (id: string) => (page: Page) => page.getByTestId(id).filter({ visible: true }).last().click();

/** A text takes the place of "+". */
const empty = (page: Page) => composer(page).fill('');

const sendFile =
  (way: 'library' | 'file', kind: string, buffer: Buffer) => async (page: Page, text: string) => {
    await empty(page);
    await attach(page, way, { name: text, mimeType: kind, buffer });
    // Nobody sends it unseen, and meanwhile the covered room comes to rest.
    await page.waitForTimeout(600);
    await page.getByTestId('share-view').getByTestId('messagebox-send-message').click();
    await expect(page.getByTestId('share-view')).toBeHidden();
    await expect(page.getByTestId('room-upload')).toHaveCount(0);
  };

const answer = (option: string) => async (page: Page, text: string, message: Locator) => {
  await hold(page, message, page.getByRole('menuitem').first());
  await choose(page, option);
  await sendText(page, text);
};

/** Ways to send something, some of which answer a message. */
export const SENDING: Record<string, (page: Page, text: string, message: Locator) => Promise<void>> = {
  text: sendText,
  picture: sendFile('library', 'image/png', pictures('cat').content),
  file: sendFile('file', 'text/plain', Buffer.from('附件')),
  reply: answer('回复'),
  quote: answer('引用'),
};

/** These lead to the newest message from wherever one reads. */
export const LEADING = ['text', 'quote', 'picture', 'file'];

/** What takes room from the messages, until the same press gives it back. */
export const PANELS: Record<string, (page: Page, isOpening: boolean) => Promise<void>> = {
  emojis: press('messagebox-toggle-emoji'),
  voice: press('messagebox-toggle-record'),
  async files(page, isOpening) {
    if (isOpening) await empty(page);
    await press('messagebox-actions')(page);
  },
  // A phone's own, which browsers make room for.
  keyboard: (page, isOpening) => {
    const { width, height } = page.viewportSize()!;
    return page.setViewportSize({ width, height: height + (isOpening ? -KEYBOARD : KEYBOARD) });
  },
};

/** Screens that open above the room. */
export const SCREENS: Record<string, (page: Page) => Promise<void>> = {
  search: press('room-view-search'),
  info: press('room-header'),
  threads: press('room-view-header-threads'),
  /** Or the list of threads, where none is in view. */
  async thread(page) {
    const threads = page.getByTestId(/^message-thread-button-/).filter({ visible: true });
    if (await threads.count()) await threads.last().click();
    else await press('room-view-header-threads')(page);
  },
};
