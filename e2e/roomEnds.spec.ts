/*
 * Ends a room while its reader is signed in, by calls to the server that bypass the page, and
 * checks that the app tells of it in one dialog and goes back to the list. The tests open a room
 * first, let another user, another session or the visitor end it, and then hand over to expectEnd.
 * The order matters: the room has to be open before the call, or nobody would be reading it when
 * it ends.
 */
import { expect, type Page } from '@playwright/test';

import { type ChatServer, test } from './fixtures';
import { composer, openRoom } from './room';
import { signIn } from './signIn';

/**
 * The server's calls want the id, which is looked up by the channel's name and not by the title on
 * screen: "lunch" is the room that the list shows as "今天吃什么".
 */
const findRoom = async (server: ChatServer, as: string, roomName: string) => {
  const { channel } = await server.act<{ channel: { _id: string } }>(as, 'GET channels.info', { roomName });
  return channel._id;
};

/** Says that it is over, and says it once. */
async function expectEnd(page: Page, words: string) {
  await expect(page.getByTestId('dialog')).toContainText(words);
  await page.getByTestId('dialog').getByText('OK').click();
  // A second dialog for the same end would keep this count from reaching zero.
  await expect(page.getByTestId('dialog')).toHaveCount(0);
  await expect(page.getByTestId('room-list-view')).toBeInViewport();
}

test('a room that ends under its reader says so once, and no more than is known', async ({
  page,
  server,
}) => {
  await signIn(page, 'agent');
  await page.getByRole('tab', { name: '项目组' }).click();

  // Removed by somebody else.
  const lunch = await findRoom(server, 'second', 'lunch');
  await openRoom(page, '今天吃什么');
  const { user } = await server.act<{ user: { _id: string } }>('second', 'GET users.info', {
    username: 'agent',
  });
  // The kick names its user by id, hence the call to users.info before it.
  await server.act('second', 'POST channels.kick', { roomId: lunch, userId: user._id });
  await expectEnd(page, '您已不在 今天吃什么 中');

  // Left on another device.
  await openRoom(page, '写作小抄');
  const roomId = await findRoom(server, 'agent', 'handbook');
  await server.act('agent', 'POST channels.leave', { roomId });
  await expectEnd(page, '您已不在 写作小抄 中');

  // Deleted, while a question about it is open.
  await openRoom(page, '栖木大家庭');
  await page.getByTestId('room-header').last().click();
  await page.getByTestId('room-actions-leave-channel').click();
  await expect(page.getByTestId('dialog')).toContainText('离开');
  await server.act('admin', 'POST rooms.delete', { roomId: await findRoom(server, 'admin', 'general') });
  // The question and the notice share one test id, so this passes only once the notice has taken
  // the place of the question. The "OK" pressed then belongs to the notice.
  await expectEnd(page, '您已不在 栖木大家庭 中');
});

test("a conversation ends with the other one's account", async ({ page, server }) => {
  await server.findConversation('agent');
  await signIn(page, 'agent');
  await page.getByText('林晓舟', { exact: true }).first().click();
  await server.act('demo', 'POST users.deleteOwnAccount', { confirmRelinquish: true });
  await expectEnd(page, '您已不在与 林晓舟 的对话中');
});

test('a conversation that its visitor ends is over for the agent, who is told once', async ({
  page,
  server,
}) => {
  await signIn(page, 'agent');
  // The visit's "rid" is kept because the same visit is ended with it further down.
  const { rid } = await server.control<{ rid: string }>('POST', 'visit', {
    name: '新访客',
    department: '售前咨询',
  });
  await page.getByTestId('rooms-list-view-queue').click();
  await page.getByTestId('queue-list-view').getByText('新访客', { exact: true }).click();
  await page.getByTestId('room-view-join-button').click();
  // At that very moment.
  await composer(page).waitFor();
  await server.control('POST', 'visit', { rid, leaves: true });
  await expectEnd(page, '对话已结束');
});
