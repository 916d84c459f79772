/*
 * Drives the message field of one room in a browser and checks what is suggested after @, #, : and
 * /, and what a choice leaves in the text. Each test enters through openRoom, which signs in and
 * hands back the focused field, and then types, taps or presses keys. Where sending matters,
 * readNewest asks the server what arrived. Composed input goes through a DevTools session, since
 * Playwright's own keyboard calls do not compose.
 */
import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { signIn } from './signIn';

const ROOM = '栖木大家庭';

/** The room's newest message as the server has it. */
async function readNewest(server: ChatServer) {
  // Asked as demo, so the rooms are those of that account. A room that is not in the answer gives
  // undefined rather than an error.
  const { update } = await server.control<{ update: { fname?: string; lastMessage?: object }[] }>(
    'POST',
    'act',
    {
      as: 'demo',
      call: 'GET rooms.get',
      params: {},
    },
  );
  return update.find(({ fname }) => fname === ROOM)?.lastMessage;
}

async function openRoom(page: Page) {
  await signIn(page);
  await page.getByRole('tab', { name: '项目组' }).click();
  await page.getByText(ROOM, { exact: true }).first().click();
  const field = page.getByTestId('messagebox-input');
  // The click gives the field focus, which page.keyboard needs later: it types into whatever has
  // focus, not into a locator.
  await field.click();
  return field;
}

test('a chosen person takes the place of what was typed, and is named in the message', async ({
  page,
  server,
}) => {
  const field = await openRoom(page);
  await field.fill('请看');
  await field.press('Home');
  await field.pressSequentially('@张');
  await page.getByTestId('mention-item-zhangyutong').tap();
  await expect(field).toHaveValue('@zhangyutong 请看');
  await expect(field).toBeFocused();
  await expect(page.getByTestId('messagebox-container')).toBeHidden();
  // Typed without naming the field, so 明天 lands before 请看 only if the caret was left behind the
  // added space.
  await page.keyboard.type('明天');
  await expect(field).toHaveValue('@zhangyutong 明天请看');
  await page.getByTestId('messagebox-send-message').click();
  await expect
    .poll(() => readNewest(server))
    .toMatchObject({ msg: '@zhangyutong 明天请看', mentions: [{ username: 'zhangyutong' }] });
});

test('a low window keeps the first person, and the buttons beside a long text, in reach', async ({
  page,
}) => {
  const field = await openRoom(page);
  // What a keyboard leaves of a phone on its side.
  await page.setViewportSize({ width: 600, height: 200 });
  await field.fill('@');
  await expect(page.getByTestId('messagebox-container').getByRole('menuitem').first()).toBeInViewport({
    ratio: 0.99,
  });
  // Twelve line breaks ask for more height than such a window can spare; the send button must not
  // be pushed out.
  await field.fill('一行\n'.repeat(12));
  await expect(page.getByTestId('messagebox-send-message')).toBeInViewport({ ratio: 0.99 });
});

test('a person who is chosen while the keyboard composes is named, and one writes on', async ({ page }) => {
  const field = await openRoom(page);
  await page.keyboard.type('麻烦 @');
  const devtools = await page.context().newCDPSession(page);
  // Leaves zhang as composing text with the caret at its end, 5. Nothing is committed when the
  // person is tapped, so the choice has to replace text that an input method still holds.
  await devtools.send('Input.imeSetComposition', { text: 'zhang', selectionStart: 5, selectionEnd: 5 });
  await page.getByTestId('mention-item-zhangyutong').tap();
  await expect(field).toHaveValue('麻烦 @zhangyutong ');
  await expect(field).toBeFocused();
  // A second composition begins right after the choice. Were the first still alive, the new text
  // could overwrite part of the name.
  await devtools.send('Input.imeSetComposition', { text: 'ming', selectionStart: 4, selectionEnd: 4 });
  await devtools.send('Input.insertText', { text: '明天' });
  await expect(field).toHaveValue('麻烦 @zhangyutong 明天');
});

test.describe('with a keyboard', () => {
  // Without touch, tap() would throw, so this group chooses with keys and clicks.
  test.use({ hasTouch: false });

  test('keys choose, and leave smileys and an input method alone', async ({ page, server }) => {
    // Both names carry the brackets 【】 and are set before the sign-in, so the app meets them when
    // it first loads.
    const data = { name: '【财务】周可', username: '_ops' };
    await server.act('second', 'POST users.updateOwnBasicInfo', { data });
    await server.act('demo', 'POST groups.create', { name: '【行政】通知' });
    const field = await openRoom(page);
    await field.pressSequentially('好 :hea');
    await expect(page.getByTestId('mention-item-heart')).toBeVisible();
    await field.press('Enter');
    await expect(field).toHaveValue('好 :heart: ');
    await field.fill(':+1');
    await page.getByTestId('mention-item-+1').waitFor();
    await field.press('Enter');
    await expect(field).toHaveValue(':+1: ');

    for (const [half, name] of [
      ['@【财务', '_ops'],
      ['@_op', '_ops'],
      ['#【行政', '行政-通知'],
    ] as const) {
      await field.fill(half);
      await page.getByTestId(`mention-item-${name}`).waitFor();
      await field.press('Enter');
      await expect(field).toHaveValue(`${half[0]}${name} `);
    }

    for (const smiley of ['@_@', '@-@', '@^o^@', ':-)']) {
      await field.fill(smiley);
      // With no list open, Enter would send anyway and prove nothing. So an item must be showing
      // first, and Enter must still send the smiley as typed.
      await page
        .getByTestId(/^mention-item/)
        .first()
        .waitFor();
      await field.press('Enter');
      await expect.poll(() => readNewest(server)).toMatchObject({ msg: smiley });
    }

    await field.fill('/');
    await page.getByTestId('mention-item-form').waitFor();
    // Moves the mark one entry down; Tab then takes the marked command just as Enter does
    // elsewhere.
    await field.press('ArrowDown');
    await field.press('Tab');
    await expect(field).toHaveValue('/me ');

    await field.fill('@');
    await page.getByTestId('messagebox-container').waitFor();
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('Input.imeSetComposition', { text: 'zhang', selectionStart: 5, selectionEnd: 5 });
    await page.getByTestId('mention-item-zhangyutong').waitFor();
    // The key that ends the composing, as an input method hands it on.
    const key = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 229 };
    await devtools.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...key });
    await devtools.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key });
    await expect(field).toHaveValue('@zhang');
    await devtools.send('Input.insertText', { text: '张' });
    await expect(field).toHaveValue('@张');
    await page.getByTestId('mention-item-zhangyutong').waitFor();
    await field.press('Escape');
    await expect(page.getByTestId('messagebox-container')).toBeHidden();
    await field.press('Enter');
    await expect(field).toHaveValue('');
    await expect(page.getByText('@张', { exact: true }).last()).toBeVisible();
  });

  test('a command sends what was chosen from its previews', async ({ page, server }) => {
    const field = await openRoom(page);
    await field.pressSequentially('/pic 灯');
    await page
      .getByTestId(/^command-preview-item/)
      .first()
      .click();
    await expect(field).toHaveValue('');
    // Whichever picture the preview offered will do; what counts is that the message carries an
    // image.
    await expect
      .poll(() => readNewest(server))
      .toMatchObject({ attachments: [{ image_url: expect.any(String) }] });
  });
});
