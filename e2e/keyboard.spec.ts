/*
 * Uses the app by keys alone and checks that the focus stays visible, lands where one would go on,
 * and returns to where a view or menu was opened. `tabTo` walks from stop to stop and judges each
 * on the way, and `go` adds the Enter that presses the place reached. The later tests press keys
 * directly on an element, as they are concerned with what the key does and where the focus ends
 * up. The last ones look at undoing within one field and at what a screen reader is told.
 */
import type { Locator, Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { composer, openRoom } from './room';
import { signIn } from './signIn';

/** Goes on until the place is reached; each stop on the way has to be in view, and to show that it has the focus. */
async function tabTo(page: Page, place: Locator, key = 'Tab') {
  const stops: string[] = [];
  // Forty stops at most, so that a focus caught in a circle ends in an error and not in an endless
  // loop.
  for (let count = 0; count < 40; count++) {
    await page.keyboard.press(key);
    // What opens may still be on its way into view.
    await expect
      .poll(() =>
        page.evaluate(() => {
          const element = document.activeElement!;
          // Whatever has just opened holds the focus as a whole at first.
          if (element.matches('body, input, textarea, [tabindex="-1"]')) return 'seen';
          const { x, y, width, height } = element.getBoundingClientRect();
          // Any part within the window is enough: an element that is half cut off at the edge
          // still counts as in view.
          const isInView = x + width > 0 && y + height > 0 && x < innerWidth && y < innerHeight;
          const { outlineStyle, outlineWidth } = getComputedStyle(element);
          const isMarked = outlineStyle !== 'none' && outlineWidth !== '0px';
          // Returning the markup in place of false makes a failed poll name the element at fault.
          return isInView && isMarked ? 'seen' : element.outerHTML.slice(0, 300);
        }),
      )
      .toBe('seen');
    // `evaluateAll` neither waits nor insists on a single match. A place that does not exist yet
    // simply counts as not reached, and the walk goes on.
    if (await place.evaluateAll((found) => found.some((element) => element === document.activeElement)))
      return;
    stops.push(await page.evaluate(() => document.activeElement!.outerHTML.slice(0, 90)));
  }
  throw new Error(`Not reached, only: ${stops.join(' | ')}`);
}

test('the keyboard alone leads from the login through a conversation to the logout', async ({ page }) => {
  const go = async (place: Locator, key?: string) => {
    await tabTo(page, place, key);
    await page.keyboard.press('Enter');
  };
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  // Matches the field of a room and that of a thread. A locator is looked up anew at each use, so
  // `last()` means the thread's field once a thread has opened above the room.
  const input = page.getByTestId(/^messagebox-input/).last();
  // The name has to end with the text, which tells a message from others that merely contain it.
  const message = (text: string) => page.getByRole('button', { name: new RegExp(`的消息.*${text}$`) });

  await page.goto('/');
  await button('同意并继续').waitFor();
  await go(button('同意并继续'));
  await page.getByText('Halvora号登录').waitFor();
  await go(page.getByRole('link', { name: 'Halvora号登录' }));
  await page.getByTestId('login-view-email').waitFor();
  await tabTo(page, page.getByTestId('login-view-email'));
  await page.keyboard.type('demo');
  await tabTo(page, page.getByTestId('login-view-password'));
  await page.keyboard.type('halvora-demo');
  await page.keyboard.press('Enter');

  const room = page.getByTestId('rooms-list-view-item-方海');
  await room.waitFor();
  await go(room);
  await input.waitFor();
  await tabTo(page, input);
  await page.keyboard.type('键盘也行');
  const send = page.getByTestId('messagebox-send-message').last();
  await go(send);
  await expect(message('键盘也行')).toBeEnabled();

  // Messages come before the composer in the order of the keys, hence the way backwards.
  await tabTo(page, message('键盘也行'), 'Shift+Tab');
  // Faster than the sheet, which must know all the same where it was opened.
  await page.keyboard.press('Enter');
  await page.keyboard.press('Tab');
  await page.getByTestId('action-sheet').waitFor();
  await go(page.getByRole('button', { name: '👏', exact: true }));
  await expect(page.getByTestId(/^message-reaction-/).last()).toHaveAttribute('aria-pressed', 'true');
  // Closing the sheet has to return the focus to the message, as the Enter that follows opens the
  // sheet for it again.
  await expect(message('键盘也行')).toBeFocused();

  await page.keyboard.press('Enter');
  await go(page.getByRole('menuitem', { name: '回复', exact: true }));
  await expect(input).toBeFocused();
  await page.keyboard.type('也能回答');
  await go(send);
  await go(page.getByTestId('message-thread-button-键盘也行'), 'Shift+Tab');
  await expect(page.getByTestId('messagebox-input-thread')).toBeVisible();
  await tabTo(page, input);
  await page.keyboard.type('在这里也行');
  await go(send);
  await expect(message('在这里也行')).toBeEnabled();

  // Views underneath keep their own back link, so the last one belongs to the view on top. The
  // same locator serves for the thread, the room and the settings.
  const back = page.getByRole('link', { name: '返回' }).last();
  await go(back, 'Shift+Tab');
  await expect(page.getByTestId('message-thread-button-键盘也行')).toBeFocused();
  await go(back);
  await expect(room).toBeFocused();
  await go(button('我的'));
  await go(button('设置'));
  await page.getByTestId('settings-view').waitFor();
  await go(back);
  await expect(button('设置')).toBeFocused();
  await go(page.getByTestId('profile-view-logout-other-locations'));
  // The last button of the dialog is the one that confirms, as the return to the login shows.
  await go(page.getByTestId('dialog').getByRole('button').last());
  await page.getByText('Halvora号登录').waitFor();
});

test('keys do what else takes a swipe or a hold, and find their way back', async ({ page }) => {
  await signIn(page);
  const conversation = page.getByTestId('rooms-list-view-item-方海');
  // The menu key does here what a long press does by touch.
  await conversation.press('ContextMenu');
  await page.getByRole('menuitem', { name: '置顶', exact: true }).press('Enter');
  await expect(conversation).toContainText('置顶');
  await expect(conversation).toBeFocused();
  await conversation.press('ContextMenu');
  await page.getByRole('menuitem', { name: '删除', exact: true }).press('Enter');
  await expect(conversation).toHaveCount(0);
  // The row that had the focus is gone. An element must have taken it over, for the body that is
  // left otherwise does not match `:focus`.
  await expect(page.locator(':focus')).toHaveCount(1);

  const start = page.getByTestId('rooms-list-view-create-channel');
  await start.press('Enter');
  await page.getByRole('menuitem', { name: '创建群', exact: true }).press('Enter');
  await expect(page.getByRole('group', { name: '选择用户' })).toBeFocused();
  await page.getByRole('link', { name: '返回' }).last().press('Enter');
  await expect(start).toBeFocused();

  await page.getByRole('tab', { name: '项目组' }).press('Enter');
  await page.getByTestId('rooms-list-view-item-晨雾灯上市').press('Enter');
  await expect(page.getByRole('group', { name: '晨雾灯上市' })).toBeFocused();
  const search = page.getByTestId('room-view-search');
  await search.press('Enter');
  const field = page.getByTestId('search-message-view-input');
  await expect(field).toBeFocused();
  await page.getByRole('link', { name: '返回' }).last().press('Enter');
  await expect(search).toBeFocused();

  await search.press('Enter');
  await field.fill('半小时 86 个');
  await page
    .getByTestId('search-messages-view')
    .getByRole('button', { name: /的消息.*86 个/ })
    .press('Enter');
  // Choosing a result closes the search, so the message focused below is the one in the room and
  // not the one in the list of results.
  await expect(field).toHaveCount(0);
  // The next key goes on from the message that one was led to.
  await expect(page.getByRole('button', { name: /的消息.*86 个/ })).toBeFocused();
  const reaction = page.getByTestId(/^message-reaction-/).first();
  await reaction.press('ContextMenu');
  await expect(page.getByTestId('reactions-modal')).toContainText('4 人');
  await page.keyboard.press('Escape');
  await expect(reaction).toBeFocused();
});

test.describe('on a computer', () => {
  test.use({ hasTouch: false, viewport: { width: 1280, height: 800 } });

  test('taking back changes only the field that has the focus', async ({ page }) => {
    await signIn(page);
    await openRoom(page, '周可');
    const search = page.getByTestId('rooms-list-view-search-input');
    // Called with more steps than there are letters, so that the surplus would reach into another
    // field if the fields shared one history.
    const takeBack = async (times: number) => {
      for (let time = 0; time < times; time++) await page.keyboard.press('Control+z');
    };
    await composer(page).pressSequentially('晚上见');
    await page.keyboard.press('Enter');
    await expect(composer(page)).toHaveValue('');
    await page.getByTestId('rooms-list-view-search').click();
    await expect(search).toBeFocused();
    await page.keyboard.type('li');
    // Two letters were typed and four steps are taken back. The other two must not bring the sent
    // 晚上见 back into the composer.
    await takeBack(4);
    await expect(search).toHaveValue('');
    await expect(composer(page)).toHaveValue('');
    await page.keyboard.type('zhou');
    await expect(search).toHaveValue('zhou');

    await composer(page).click();
    await page.keyboard.type('a');
    // One letter and three steps: the surplus may neither shorten `zhou` in the search nor move
    // the focus there.
    await takeBack(3);
    await expect(search).toHaveValue('zhou');
    await expect(composer(page)).toBeFocused();
  });
});

test('who hears the page is told of new messages, not of old ones', async ({ page, server }) => {
  await signIn(page);
  await page.getByTestId('rooms-list-view-item-周可').click();
  // The history that comes from the server.
  await page.getByText('懂你的意思').waitFor();
  const said = page.getByRole('log');
  // An empty text is true at once, so the pause gives a late announcement of the history time to
  // show.
  await page.waitForTimeout(1000);
  await expect(said).toHaveText('');
  await server.writeAs('second', '面馆在解放路');
  // Anchored at both ends, so that the new message with its sender is the whole of what is said.
  await expect(said).toHaveText(/^来自周可 的消息 .*面馆在解放路$/);
});
