/*
 * Follows a support agent from becoming available to taking, correcting, forwarding and closing
 * conversations with visitors. Visitors come, write and leave through the server's `visit`
 * control, and the queue size on the room list is the running measure of what is waiting.
 * `takeFirst` starts from that list and ends in the joined room, from where `openActions` leads
 * on. `lastCall` then checks what the server was really sent.
 */
import { expect, type Page } from '@playwright/test';

import { type ChatServer, test } from './fixtures';
import { openNotification } from './notifications';
import { signIn } from './signIn';

const takeFirst = async (page: Page, name: string) => {
  await page.getByTestId('rooms-list-view-queue').click();
  await page.getByTestId('queue-list-view').getByText(name).click();
  await page.getByTestId('room-view-join-button').click();
};

const openActions = async (page: Page) => {
  await page.getByTestId('room-header').last().click();
  await page.getByTestId('room-actions-view').waitFor();
};

/**
 * Gives the parameters of the latest such call, or undefined if there was none.
 */
const lastCall = async (server: ChatServer, name: string) =>
  (await server.log(`method livechat:${name}`)).at(-1)?.params;

test('an agent becomes available, sees visitors come and go, and answers one', async ({ page, server }) => {
  // Done before the sign-in, this makes the agent start as unavailable: the queue shows 0 and
  // opening it brings up the offer to change that.
  await server.act('agent', 'method livechat:changeLivechatStatus', []);
  await signIn(page, 'agent');
  const size = page.getByTestId('rooms-list-view-queue-size');
  await expect(size).toHaveText('0');
  await page.getByTestId('rooms-list-view-queue').click();
  await expect(page.getByText('您尚未启用全项目组，是否想要启用？')).toBeVisible();
  await page.getByText('是', { exact: true }).click();
  await expect(size).toHaveText('3');

  // With an empty log and closed sockets, what is logged next belongs to the new connection.
  // Waiting for the queue to be fetched again keeps the count of subscriptions from being taken
  // too early.
  await server.control('DELETE', 'log');
  await server.control('POST', 'sockets', { action: 'close' });
  await expect
    .poll(async () => (await server.log('GET livechat/inquiries.queued')).length)
    .toBeGreaterThan(0);
  const places = (await server.log('sub stream-livechat-inquiry-queue-observer')).map(
    ({ params }) => params?.[0],
  );
  expect(places).toHaveLength(2);
  // Two subscriptions to two different places: had the reconnect subscribed to one of them twice,
  // the number of entries or of distinct ones would be off.
  expect(new Set(places).size).toBe(2);

  const visit = { name: '新访客', department: '售前咨询' };
  const { rid } = await server.control<{ rid: string }>('POST', 'visit', visit);
  await expect(size).toHaveText('4');
  await page.getByTestId('rooms-list-view-queue').click();
  await page.getByTestId('queue-list-view').getByText('新访客').click();
  await expect(page.getByTestId('room-view-join-button')).toBeVisible();
  // The visitor leaves while the agent has the conversation open but has not joined, so the room
  // must say so and the queue falls from 4 to 3.
  await server.control('POST', 'visit', { rid, leaves: true });
  await expect(page.getByTestId('room-view-gone')).toBeVisible();
  await page.goBack();
  await expect(size).toHaveText('3');

  // This visitor is reached through the notice inside the app, the next one through a
  // notification. Both are taken at once, so the queue ends at 3 as before.
  await server.control('POST', 'visit', { ...visit, name: '陈小姐' });
  await page.getByTestId('in-app-notification-open').click();
  await page.getByTestId('room-view-join-button').click();
  await expect(page.getByTestId('messagebox-input')).toBeVisible();
  await page.goBack();
  await server.control('POST', 'visit', { ...visit, name: '钱先生' });
  await openNotification(page, { to: 'agent' });
  await page.getByTestId('room-view-join-button').click();
  await expect(page.getByTestId('messagebox-input')).toBeVisible();
  await page.goBack();
  await expect(size).toHaveText('3');

  await takeFirst(page, '李女士');
  await page.getByTestId('messagebox-input').fill('可以换的');
  await page.getByTestId('messagebox-send-message').click();
  const answer = page.getByTestId('room-view-messages').getByText('订单号是 Q20418，照片我拍好了。');
  await expect(answer).toBeVisible();

  await page.goBack();
  await expect(size).toHaveText('2');
  await page.getByTestId('rooms-list-view-queue').click();
  // Taken, it stands with the agent's own.
  await expect(page.getByTestId('queue-list-view').getByText('李女士', { exact: true })).toHaveCount(1);
});

test('a conversation is corrected, handed on and closed', async ({ page, server }) => {
  await signIn(page, 'agent');
  await takeFirst(page, '李女士');
  await openActions(page);
  await page.getByTestId('room-actions-info').click();
  await page.getByTestId('room-info-view-edit-button').click();
  await page.getByTestId('livechat-edit-view-tags').fill('加急');
  await page.getByTestId('livechat-edit-view-save').click();
  // The card has not loaded anew yet.
  await server.control('POST', 'rules', { rules: [{ call: 'GET rooms.info', delay: 1000 }] });
  await page.getByTestId('room-info-view-edit-button').click();
  await page.getByTestId('livechat-edit-view-name').fill('李明');
  await page.getByTestId('livechat-edit-view-save').click();
  await expect(page.getByTestId('room-info-view-name')).toHaveText('李明');
  expect(await lastCall(server, 'saveInfo')).toMatchObject([
    { name: '李明', livechatData: {} },
    { tags: ['换货', '加急'], livechatData: {} },
    '',
  ]);

  await page.goBack();
  await page.getByTestId('room-actions-forward').click();
  await page.getByTestId('forward-livechat-department').click();
  await page.getByText('海外业务').click();
  // A department without anyone to take over must leave the conversation with the agent, who then
  // picks a person instead.
  await expect(page.getByText('没有可转接的客服')).toBeVisible();
  await page.getByText('OK', { exact: true }).click();
  await page.goBack();
  await page.getByTestId('forward-livechat-user').click();
  await page.getByText('yezi').click();
  // Three were waiting and one was taken, so 2 also shows that handing the conversation on did not
  // put it back into the queue.
  await expect(page.getByTestId('rooms-list-view-queue-size')).toHaveText('2');
  await expect(page.getByTestId('room-list-view')).toBeInViewport();

  await takeFirst(page, '赵先生');
  await openActions(page);
  // Not every agent may see the departments.
  await server.control('POST', 'rules', { rules: [{ call: 'GET livechat/department', status: 403 }] });
  await page.getByTestId('room-actions-forward').click();
  await page.getByTestId('forward-livechat-user').click();
  await expect(page.getByText('yezi')).toBeVisible();
  await page.goBack();
  await page.goBack();
  await page.getByTestId('room-actions-close').click();
  await page.getByTestId('dialog-input').fill('已解决');
  await page.getByText('提交', { exact: true }).click();
  await expect(page.getByTestId('room-list-view')).toBeInViewport();
  // Takes room and comment by their position in the parameters. Without a logged call both are
  // undefined, and the comparison of the comment fails.
  const [rid, comment] = Object.values((await lastCall(server, 'closeRoom')) ?? {});
  expect(comment).toBe('已解决');
  // The visitor's message being turned down with 400 shows that the conversation is closed on the
  // server too, and not merely gone from the agent's list.
  await expect(server.control('POST', 'visit', { rid, text: '还在吗' })).rejects.toThrow('400');
  await expect(page.getByText('OK', { exact: true })).toHaveCount(0);
});
