/*
 * Drives one browser context through changes of account and checks that chats, messages and chosen
 * files of one person don't reach the next. The first two tests keep two pages open side by side,
 * which share their storage, so a login or logout in one has to be followed by the other. Which
 * account is in is told by the room list: 周可 stands for "demo", 林晓舟 for "second". The last two
 * look beneath the screen as well, reading the stored files themselves, and use the test server's
 * controls to delay an answer or to log a user out.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { accept, expectUser, signIn, typePassword } from './signIn';
import { findFiles } from './storedFiles';

const room = (page: Page, name: string) => page.getByTestId(`rooms-list-view-item-${name}`);

/** Whether a text stands anywhere in the files of the page's databases. */
const isStored = (page: Page, text: string) =>
  page.evaluate(async (wanted) => {
    // Goes through the folders depth first and stops at the first file that holds the text. Each
    // file is read whole and as text, so a match needs the words to lie there unbroken.
    const find = async (folder: FileSystemDirectoryHandle): Promise<boolean> => {
      for await (const entry of (
        folder as unknown as { values(): AsyncIterable<FileSystemHandle> }
      ).values()) {
        if (entry.kind === 'directory') {
          if (await find(entry as FileSystemDirectoryHandle)) return true;
        } else {
          const file = await (entry as FileSystemFileHandle).getFile();
          if ((await file.text()).includes(wanted)) return true;
        }
      }
      return false;
    };
    // The root of the origin's private file system. It belongs to the origin and not to the page,
    // so the same files are found from whatever address of the server the page stands at.
    return find(await navigator.storage.getDirectory());
  }, text);

/** Logs "demo" in while another page, which it answers, stands at the login form. */
async function signInBesideForm(page: Page) {
  const other = await page.context().newPage();
  await accept(page);
  await other.goto('/');
  // Both pages must stand at the form before the password is typed in the first. A page opened
  // after the login would not start there.
  for (const each of [page, other]) await each.getByText('Halvora号登录').click();
  await typePassword(page, 'demo');
  await expect(room(page, '周可')).toBeVisible();
  return other;
}

test("whoever logs in finds nothing of another's chats, and the other's page begins anew", async ({
  page,
}) => {
  const other = await signInBesideForm(page);

  // Listened for before the password is sent, since the load may come while the next line still
  // waits for the room.
  const isAnew = page.waitForEvent('load');
  await typePassword(other, 'second');
  await expect(room(other, '林晓舟')).toBeVisible();
  await isAnew;
  // What the screen shows could come from memory alone; after a reload it has to come from storage
  // or the server.
  for (const each of [page, other]) {
    await each.reload();
    await expect(room(each, '林晓舟')).toBeVisible();
    await expect(room(each, '周可')).toHaveCount(0);
  }
  await expectUser(page, 'second');

  // Nobody is told that the server wanted it.
  await page.getByTestId('sidebar-logout').click();
  await page.getByRole('alert').getByRole('button').last().click();
  await expect(other.getByText('本机号码一键登录')).toBeVisible();
  await expect(other.getByRole('alert')).toHaveCount(0);
});

test('the next person is let in, and stays in, at a form that was open before another page logged out', async ({
  page,
}) => {
  const other = await signInBesideForm(page);

  // It is closed as it is about to enter the server again.
  await page.route('**/api/info', () => {});
  const hasLeft = page.waitForRequest('**/api/info');
  await page.getByTestId('rooms-list-view-sidebar').click();
  await page.getByTestId('sidebar-logout').click();
  await page.getByRole('alert').getByRole('button').last().click();
  await hasLeft;
  await page.close();

  await typePassword(other, 'second');
  await expect(room(other, '林晓舟')).toBeVisible();
  await other.reload();
  await expect(room(other, '林晓舟')).toBeVisible();
});

test('a message that is on its way at a logout is named before, and leaves nothing behind', async ({
  page,
  server,
}) => {
  await signIn(page);
  const call = 'POST chat.sendMessage';
  // The answer is held back for 3500 ms, so the message is still on its way when the logout asks.
  await server.control('POST', 'rules', { rules: [{ call, delay: 3500 }] });
  await room(page, '周可').click();
  const composer = page.getByTestId('messagebox-input').filter({ visible: true });
  await composer.fill('悄悄话只给你');
  await page.getByTestId('messagebox-send-message').filter({ visible: true }).click();
  await expect(composer).toHaveValue('');
  // A file that is being written can't be read in that moment.
  await expect(async () => expect(await isStored(page, '悄悄话只给你')).toBe(true)).toPass();
  await page.goBack();
  await page.getByTestId('rooms-list-view-sidebar').click();
  await page.getByTestId('sidebar-logout').click();
  const question = page.getByRole('alert');
  await expect(question).toContainText('周可: 悄悄话只给你');
  await question.getByRole('button', { name: '仍要退出' }).click();
  await expect(page.getByText('本机号码一键登录')).toBeVisible();
  // Longer than the 3500 ms of the rule, so that a late answer has had its chance to write
  // something back.
  await page.waitForTimeout(4000);
  // Leaves the app but stays on its origin: the databases are no longer in use by this page, yet
  // their files can still be read.
  await page.goto('/health');
  expect(await isStored(page, '悄悄话只给你')).toBe(false);
});

test('what is chosen for a room after its user was logged out is neither kept nor shown to whoever is here', async ({
  page,
  server,
}) => {
  const findKept = async () => (await findFiles(page)).filter((path) => path.startsWith('kept/'));
  // The event is awaited before the click that causes it. The caller gets the open chooser and
  // decides when a file is put in.
  const choose = async () => {
    await page.getByTestId('messagebox-actions').click();
    const chooser = page.waitForEvent('filechooser');
    await page.getByTestId('messagebox-attach-file').click();
    return chooser;
  };
  const file = { name: 'secret.txt', mimeType: 'text/plain', buffer: Buffer.from('secret') };
  await signIn(page);
  await room(page, '周可').click();
  await (await choose()).setFiles(file);
  const preview = page.getByTestId('share-view');
  await expect(preview).toBeVisible();
  expect(await findKept()).toHaveLength(1);
  await page.goBack();
  await expect.poll(findKept).toEqual([]);

  // Opened while "demo" is logged in and filled only after "second" has come, so the choice
  // outlives the user it was made for.
  const late = await choose();
  await server.control('POST', 'logout', { username: 'demo' });
  await server.control('POST', 'sockets', { action: 'close' });
  await page.getByRole('alert').getByRole('button', { name: 'OK' }).click();
  await page.getByText('Halvora号登录').click();
  await typePassword(page, 'second');
  await expect(room(page, '林晓舟')).toBeVisible();
  await late.setFiles(file);
  // A count of 0 would pass at once, before the file could have had any effect, so it gets a
  // second first.
  await page.waitForTimeout(1000);
  await expect(preview).toHaveCount(0);
  expect(await findKept()).toEqual([]);
});
