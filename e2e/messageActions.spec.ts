/*
 * Checks what can be done with a message: opening and copying its links, reacting, quoting,
 * starring, marking unread and deleting. converse or writeAs puts messages on the server before
 * the page signs in, and their ids lead row to the same message in either browser. openSheet
 * brings up the menu of a message by a right click, and choose takes an option from it. Fixed
 * waits stand where a wrong change would come late, since a check for what is already visible
 * passes at once.
 */
import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { choose, hold, openRoom, sendText } from './room';
import { signIn, signInElsewhere } from './signIn';

type Sent = { message: { _id: string } };

/** A conversation between the two accounts, with a message from each. */
async function converse(server: ChatServer) {
  const rid = await server.findConversation('second');
  const write = async (as: string, msg: string) => {
    const message = { rid, msg };
    return (await server.act<Sent>(as, 'POST chat.sendMessage', { message })).message._id;
  };
  // The properties are evaluated in order, so the message of second is stored before the answer of
  // demo.
  return { theirs: await write('second', '中午吃面吗'), own: await write('demo', '我带了饭') };
}

/** What the accounts call themselves. */
async function findNames(server: ChatServer) {
  const find = async (username: string) => {
    const { user } = await server.act<{ user: { name: string } }>('demo', 'GET users.info', { username });
    return user.name;
  };
  return { demo: await find('demo'), second: await find('second') };
}

const row = (page: Page, id: string) => page.getByTestId(`message-${id}`);
const option = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true });
async function openSheet(page: Page, id: string) {
  // Clicks the first element with a text in it, not the middle of the row, where something else
  // may lie.
  await row(page, id).getByText(/./).first().click({ button: 'right' });
  await page.getByTestId('action-sheet').waitFor();
}

test('a link in a text opens by a press, and is copied by a long one, whose message stays as it is', async ({
  page,
  server,
}) => {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  const address = `${server.url}/assertion/privacy.html`;
  await server.writeAs('second', `先看看[使用须知](${address})再说`);
  await signIn(page);
  await openRoom(page, (await findNames(server)).second);
  const link = page.getByTestId('room-view-messages').getByRole('link', { name: '使用须知' });
  // Empties the clipboard after each look, so that the next copying cannot pass on what the last
  // one left.
  const expectCopied = async () => {
    await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(address);
    await page.evaluate(() => navigator.clipboard.writeText(''));
  };
  // Listens before the click, as the event could be over by the time the click returns.
  const opened = page.waitForEvent('popup');
  await link.click();
  const tab = await opened;
  await expect(tab).toHaveURL(address);
  await tab.close();

  await hold(page, link, expectCopied);
  await link.hover();
  await page.mouse.down();
  await expectCopied();
  // Letting go over the link makes the browser send a click as well. It must open no tab: the one
  // from above is closed, so one page is left in the count.
  await page.mouse.up();
  await expect(page.getByTestId('action-sheet')).toHaveCount(0);
  expect(page.context().pages()).toHaveLength(1);

  // Safari takes no long press for a reason to copy, and gets another one.
  await page.evaluate(() => {
    const { clipboard } = navigator;
    // Bound, because writeText needs its clipboard as this once it is called from a variable.
    const write = clipboard.writeText.bind(clipboard);
    // Copying works from a click and is refused otherwise. So the long press below ends in a
    // question, and the click on 复制 in it does the copying.
    clipboard.writeText = (text) => (window.event?.type === 'click' ? write(text) : Promise.reject());
  });
  const question = page.getByTestId('dialog');
  await hold(page, link, question);
  await question.getByRole('button', { name: '复制' }).click();
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(address);
});

test('reactions, quotes and deletions reach the other user', async ({ page, server, browser }) => {
  const { theirs, own } = await converse(server);
  const names = await findNames(server);
  await signIn(page);
  await openRoom(page, names.second);
  const other = await signInElsewhere(browser, 'second');
  await openRoom(other, names.demo);

  // With the keyboard, as with a long press.
  await openSheet(page, theirs);
  await page.keyboard.press('Escape');
  await expect(page.getByTestId('action-sheet')).toBeHidden();
  // The key goes to the element in focus, and nothing here focuses the message again after Escape.
  await page.keyboard.press('ContextMenu');
  await page.getByTestId('message-actions-emoji-clap').click();
  await expect(row(page, theirs).getByTestId('message-reaction-:clap:')).toHaveText(/1$/);
  await row(other, theirs).getByTestId('message-reaction-:clap:').click();
  await expect(row(page, theirs).getByTestId('message-reaction-:clap:')).toHaveText(/2$/);

  // Holds the answer to the next reaction back for up to a minute, so that the picker has to close
  // without it and there is time to open the list of reactors.
  await server.control('POST', 'rules', { rules: [{ call: 'POST chat.react', delay: 60_000 }] });
  await row(page, theirs).getByTestId('message-add-reaction').click();
  await page.getByTestId('reaction-picker-🍔').click();
  await page.getByTestId('reaction-picker-grapes').click();
  await expect(page.getByTestId('reaction-picker')).toBeHidden();
  const reactors = page.getByTestId('reactions-modal');
  await hold(page, row(page, theirs).getByTestId('message-reaction-:clap:'), reactors);
  // The late answer leaves open what was opened since.
  await server.control('DELETE', 'rules');
  await expect(row(other, theirs).getByTestId('message-reaction-:grapes:')).toHaveText(/1$/);
  await page.waitForTimeout(300);
  await expect(reactors).toContainText('我 和 second');
  // A tap without a position goes to the middle, where the list may lie over the backdrop.
  await page.getByTestId('reactions-modal-backdrop').tap({ position: { x: 20, y: 20 } });
  await expect(reactors).toBeHidden();

  await openSheet(page, theirs);
  await choose(page, '引用');
  await sendText(page, '吃饭');
  // The pattern also fits elements inside a message, such as message-reaction-:clap:, but not
  // messagebox-input. first takes the outermost, as it comes before its contents.
  const answer = other
    .getByTestId(/^message-/)
    .filter({ hasText: '吃饭' })
    .first();
  await expect(answer).toContainText('中午吃面吗');

  await openSheet(page, own);
  await choose(page, '删除');
  await page.getByText('删除', { exact: true }).last().click();
  await expect(row(page, own)).toBeHidden();
  await expect(row(other, own)).toBeHidden();

  // What was picked is at hand after a restart.
  await page.reload();
  await openRoom(page, names.second);
  await openSheet(page, theirs);
  // Grapes were picked after the clap, and lead the row of quick choices.
  await expect(page.locator('[data-testid^="message-actions-emoji-"]').first()).toHaveText('🍇');
  await other.context().close();
});

test('an option that the server refuses says so, and marking unread leads back', async ({ page, server }) => {
  const { theirs } = await converse(server);
  const { second } = await findNames(server);
  await signIn(page);
  await openRoom(page, second);
  // With times at 1 the refusal is used up by the first try, and the second one gets through.
  await server.control('POST', 'rules', {
    rules: [{ call: 'POST chat.starMessage', status: 400, body: { success: false }, times: 1 }],
  });
  // The finger lies on an option by then, which it does not choose.
  await hold(page, row(page, theirs).getByText('中午吃面吗'), option(page, '举报'));
  await choose(page, '标星');
  await page.getByText('OK', { exact: true }).click();
  await openSheet(page, theirs);
  await choose(page, '标星');
  await expect(page.getByTestId('toast')).toHaveText('消息已标星');

  await openSheet(page, theirs);
  await choose(page, '标记为未读');
  await expect(page.getByTestId(`rooms-list-view-item-${second}`)).toBeInViewport();
});

test('who reacted stays to be read once the finger is lifted', async ({ page, server }) => {
  const { _id: messageId } = await server.writeAs('second', '中午吃面吗');
  await server.act('second', 'POST chat.react', { messageId, emoji: ':clap:', shouldReact: true });
  await signIn(page);
  await openRoom(page, '周可');
  // The finger ends beside the list, where a press would close it.
  const reactors = page.getByTestId('reactions-modal');
  const reaction = row(page, messageId).getByTestId('message-reaction-:clap:');
  await reaction.waitFor();
  // The history has come, and the list is at rest.
  await page.waitForTimeout(1000);
  await hold(page, reaction, reactors);
  await page.waitForTimeout(300);
  await expect(reactors).toBeVisible();
});

test('the menu of a message stays when the keyboard of a small phone goes', async ({ page, server }) => {
  const { theirs } = await converse(server);
  const { second } = await findNames(server);
  await signIn(page);
  await openRoom(page, second);
  // 300 is the height that an open keyboard leaves, 640 the whole screen. The sheet opens in the
  // small one and has to outlast the growth.
  await page.setViewportSize({ width: 360, height: 300 });
  await openSheet(page, theirs);
  await page.setViewportSize({ width: 360, height: 640 });
  await page.waitForTimeout(500);
  await expect(option(page, '引用')).toBeVisible();
});

test('a message that is deleted while one answers it says so above the answer', async ({ page, server }) => {
  const { theirs } = await converse(server);
  const { second } = await findNames(server);
  await signIn(page);
  await openRoom(page, second);
  await openSheet(page, theirs);
  await choose(page, '引用');
  await expect(page.getByTestId('messagebox-replying')).toContainText('中午吃面吗');
  const roomId = await server.findConversation('second');
  // second deletes its own message, while the answer of demo is not sent yet and has to stay.
  await server.act('second', 'POST chat.delete', { roomId, msgId: theirs });
  await expect(page.getByTestId('messagebox-replying')).toContainText('消息已被删除');
});
