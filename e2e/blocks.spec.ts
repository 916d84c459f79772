import type { Page } from '@playwright/test';

import { type ChatServer, expect, test } from './fixtures';
import { choose, openRoom, sendText } from './room';
import { signIn } from './signIn';

const INTERACTION = 'POST /api/apps/ui.interaction/sample-desk/';

async function openSampleRoom(page: Page) {
  await signIn(page);
  await page.getByText('项目组', { exact: true }).first().click();
  await page.getByTestId('rooms-list-view-item-样品间').filter({ visible: true }).click();
  await page.getByTestId('message-blocks').waitFor();
}

type Interaction = { call: string; params: { payload: { value?: unknown } } };

/** What the app was told, one entry for each request. */
const readValues = async (server: ChatServer) =>
  (await server.control<Interaction[]>('GET', 'log'))
    .filter(({ call }) => call === INTERACTION)
    .map(({ params }) => params.payload.value);

test('choices in a message reach the app once each', async ({ page, server }) => {
  await openSampleRoom(page);
  await page.getByTestId('block-favourite').click();
  await page.keyboard.press('Escape');
  await page.getByTestId('block-visit').click();
  await page.keyboard.press('Escape');
  await expect(page.getByTestId('calendar')).toBeHidden();
  expect(await readValues(server)).toEqual([]);

  await page.getByTestId('block-favourite').click();
  await page.getByTestId('multi-select-item-云朵夜灯').click();
  await expect(page.getByTestId('block-favourite')).toContainText('云朵夜灯');
  await page.getByTestId('block-service').click();
  await page.getByRole('menuitem', { name: '清洁' }).click();
  await expect.poll(() => readValues(server)).toEqual(['cloud', 'clean']);
});

test('a command opens one form, which goes only when its app is done with it', async ({ page, server }) => {
  await openSampleRoom(page);
  await page.getByTestId('messagebox-input').fill('/form');
  await page.getByTestId('messagebox-send-message').click();
  const submit = page.getByTestId('submit-modal-uikit');
  const [purpose, count] = [page.getByTestId('block-purpose'), page.getByTestId('block-count')];
  await purpose.fill('门店陈列');
  await count.fill('0');

  // A second form lies above the first, which waits with its entries.
  await page.getByTestId('block-rules').click();
  await page.getByTestId('modal-block-view').getByTestId('message-image').click();
  await page.getByTestId('close-attachment-view').click();
  await page.getByText('知道了').click();
  await expect(page.getByText('知道了')).toHaveCount(0);
  await expect(purpose).toHaveValue('门店陈列');

  await submit.click();
  await expect(page.getByText('请填写大于 0 的整数')).toBeVisible();

  await count.fill('3');
  await server.control('DELETE', 'log');
  await server.control('POST', 'rules', { rules: [{ call: INTERACTION, status: 500, times: 1 }] });
  await submit.click();
  await expect.poll(() => readValues(server)).toHaveLength(1);
  await page.getByText('OK', { exact: true }).click();
  await expect(purpose).toHaveValue('门店陈列');

  await submit.click();
  await expect(page.getByTestId('block-approver')).toBeVisible();
  await expect(purpose).toHaveValue('门店陈列');
  await expect(count).toHaveValue('3');

  await submit.click();
  await expect(page.getByTestId('modal-block-view')).toHaveCount(0);
  await expect(
    page
      .getByTestId('room-view-messages')
      .getByText(/借了 3 台晨雾灯，用途：门店陈列.*批准/)
      .first(),
  ).toBeVisible();
});

test('an app asks in a thread, where one can vote, and tells one user alone what it lacks', async ({
  page,
  server,
}) => {
  const { rid, _id: tmid } = await server.writeAs('second', '周五一起出去吗');
  await server.act('second', 'POST chat.sendMessage', { message: { rid, tmid, msg: '我有空' } });
  await signIn(page);
  await openRoom(page, '周可');
  await page.getByTestId('message-thread-button-周五一起出去吗').click();
  await expect(page.getByTestId('room-view-header-follow')).toBeVisible();

  await sendText(page, '/poll 周五去哪 爬山 看展');
  await page.getByTestId('block-看展').click();
  await expect(page.getByText('看展：1 票')).toBeVisible();

  await sendText(page, '/poll 周五去哪');
  const hint = page
    .getByTestId('room-view-messages')
    .last()
    .getByText(/请写上问题/);
  await hint.click({ button: 'right' });
  await expect(page.getByRole('menuitem')).toHaveText([/复制$/, /删除$/]);
  await choose(page, '删除');
  await page.getByText('删除', { exact: true }).last().click();
  await expect(hint).toHaveCount(0);
  await page.getByTestId('header-back').last().click();
  await expect(
    page.getByTestId('room-view-messages').last().getByText('周五去哪', { exact: true }),
  ).toBeVisible();
});
