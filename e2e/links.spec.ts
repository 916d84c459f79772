/*
 * Follows links, notifications and invitations into the app and checks where they lead: to a
 * message, a call, a login or another server. `plantRoom` prepares a room on a given server
 * through its API, and the ids it returns go into the link or the notification. `openNotification`
 * reaches the app while it runs, whereas `page.goto` loads it anew with the link as its address.
 * The last test starts a second server of its own and has to stop it again.
 */
import type { Page } from '@playwright/test';

import { startServer } from '../server';
import { chatServer, expect, test, type ChatServer } from './fixtures';
import { openNotification } from './notifications';
import { signIn, typePassword } from './signIn';

type Message = { _id: string; rid: string };

/**
 * `host` keeps the port, as in "localhost:3000", which tells apart two servers on one machine.
 */
const hostOf = ({ url }: { url: string }) => new URL(url).host;
const header = (page: Page) => page.getByTestId('room-header');

/** A room with a message that lies far above its newest ones. */
async function plantRoom(server: ChatServer, name: string) {
  const { group } = await server.act<{ group: { _id: string } }>('admin', 'POST groups.create', {
    name,
    members: ['demo'],
  });
  const { message } = await server.act<{ message: Message }>('admin', 'POST chat.sendMessage', {
    message: { rid: group._id, msg: '记得这一条' },
  });
  // The 80 later messages push the first one out of sight, so a room that merely opens at its end
  // fails the check.
  await server.control('POST', 'burst', { as: 'admin', rid: group._id, count: 80, over: 800 });
  return message;
}

test('a link opens its room at its message, at the start and from a notification while the app runs', async ({
  page,
  server,
}) => {
  const { rid, _id } = await plantRoom(server, 'ledger');
  await signIn(page);
  const expectMessage = async () => {
    await expect(header(page)).toContainText('ledger');
    // Being in the page is not enough; the message has to be scrolled into view.
    await expect(page.getByText('记得这一条').filter({ visible: true })).toBeInViewport();
  };

  await openNotification(page, { rid, type: 'p', name: 'ledger', messageId: _id });
  await expectMessage();

  const query = new URLSearchParams({ host: hostOf(server), path: 'group/ledger', rid, messageId: _id });
  // This loads the page again, so the same target is now reached from a start rather than in the
  // running app.
  await page.goto(`/room?${query}`);
  await expectMessage();
  // The link is followed once.
  await expect(page).toHaveURL('/');
  await page.getByTestId('header-back').click();
  await expect(page.getByTestId('room-list-view')).toBeVisible();
  // Later banners still appear.
  await server.act('admin', 'POST chat.sendMessage', { message: { rid, msg: '@demo 新消息' } });
  await expect(page.getByTestId('in-app-notification')).toBeVisible();

  // At its newest message there is no way further down, also when the room opens a second time.
  for (let visit = 0; visit < 2; visit++) {
    await openNotification(page, {});
    await expect(page.getByTestId('room-view-messages').getByText('新消息')).toBeInViewport();
    // Both visits end with the way back, so the second one opens a room that has been shown
    // before.
    await expect(page.getByTestId('nav-jump-to-bottom')).toBeHidden();
    await page.getByTestId('header-back').click();
  }
});

test('a link asks before it opens a call, the notification of a call was pressed for it', async ({
  page,
  server,
}) => {
  const { rid } = await plantRoom(server, 'harbour');
  await signIn(page);
  const inCall = page.frameLocator('iframe').getByText('您已加入会议');

  await server.act('admin', 'POST video-conference/jitsi.update-timeout', { roomId: rid });
  // Asks for the newest message alone, which after the call above is taken as the one that
  // announces the call.
  const { messages } = await server.act<{ messages: Message[] }>('admin', 'GET groups.history', {
    roomId: rid,
    count: 1,
  });
  const call = { rid, type: 'p', name: 'harbour', messageType: 'jitsi_call_started' };
  await openNotification(page, { ...call, messageId: messages[0]!._id });
  await expect(inCall).toBeVisible();

  // The link names the same room, but unlike the notification it may only raise a question.
  await page.goto(`/room?${new URLSearchParams({ host: hostOf(server), rid, isCall: '1' })}`);
  const question = page.getByTestId('dialog').filter({ hasText: 'harbour' });
  await question.waitFor();
  // A call would have started by then.
  await page.waitForTimeout(1500);
  // The frame is counted after the pause, since a count of zero right away would also hold for a
  // call that is merely slow to start.
  await expect(page.locator('iframe')).toHaveCount(0);
  await question.getByText('加入', { exact: true }).click();
  await expect(inCall).toBeVisible();
});

test('an invitation is used after the login, also in a page loaded anew, and tells when it is spent', async ({
  page,
  server,
}) => {
  const { group } = await server.act<{ group: { _id: string } }>('admin', 'POST groups.create', {
    name: 'vault',
  });
  // One use is enough for the first login below and makes the second visit to the same address
  // fail.
  const terms = { rid: group._id, days: 1, maxUses: 1 };
  const { url } = await server.act<{ url: string }>('admin', 'POST findOrCreateInvite', terms);

  await page.goto(url);
  await page.getByText('同意并继续').click();
  await page.getByText('Halvora号登录').waitFor();
  // The new address no longer carries the invitation, so the app must have kept it over the
  // reload.
  await page.goto('/');
  await page.getByText('Halvora号登录').click();
  await typePassword(page, 'demo');
  await expect(header(page)).toContainText('vault');

  await page.goto(url);
  await expect(page.getByText('无效或过期的邀请 token')).toBeVisible();
});

test('leads to another server: to its login at first, and to its rooms from then on', async ({
  page,
  server,
}) => {
  // Port 0 lets the system pick a free one; the real address is then read from `other.url`.
  const other = await startServer({ port: 0, control: true });
  try {
    const { rid, _id } = await plantRoom(chatServer(other.url), 'harbour');
    const notification = { host: hostOf(other), rid, type: 'p', name: 'harbour', messageId: _id };
    await signIn(page);

    await openNotification(page, notification);
    await page.getByText('用户名登录').waitFor();
    // The login has to fit the server that the notification names: this one offers no login by the
    // phone's own number.
    await expect(page.getByText('本机号码一键登录')).toHaveCount(0);
    await page.getByRole('link', { name: '返回' }).click();
    // The way back leads to the form for a server, filled with the address that was tried.
    await expect(page.getByTestId('new-server-view').getByRole('textbox')).toHaveValue(other.url);
    await page.getByTestId('new-server-view-close').click();
    // Closing the form returns to the first server, where the session still holds.
    await expect(page.getByTestId('room-list-view')).toBeVisible();

    await openNotification(page, notification);
    await page.getByText('用户名登录').click();
    await typePassword(page, 'demo');
    await expect(page.getByTestId('room-list-view')).toBeVisible();

    // Goes back to the first server, so that the next notification has to change servers again.
    await openNotification(page, { host: hostOf(server) });
    await expect(header(page)).toBeVisible();
    await openNotification(page, notification);
    // No login is asked for this time, because the session on the other server was kept.
    await expect(header(page)).toContainText('harbour');
  } finally {
    // Runs after a failed check too; otherwise the second server would go on running.
    await other.stop();
  }
});
