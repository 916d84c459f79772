/*
 * Drives a group send through the page and checks both what the sender is told and what the chat
 * server received. `chooseContacts` signs in, picks three contacts and returns their room ids in
 * the same order, so that index 1 means the same person in `PEOPLE`, in `rids` and in the rules.
 * Each test sets its rules through `server.control` before it sends, because a rule has to be in
 * place when the call arrives. Afterwards it looks at the task entries or notices in the page, and
 * at the server's log or the history of the rooms.
 */
import type { Page } from '@playwright/test';

import { pictures } from '../server/seeds/pictures';
import { type ChatServer, expect, test } from './fixtures';
import { signIn } from './signIn';

const PEOPLE = ['方海', '罗毅', '许萌'];
const PICTURE = { name: '家里的猫.png', mimeType: 'image/png', buffer: pictures('cat').content };
/**
 * One byte more than three million. The first test expects the page to turn this file down with a
 * message and to add no upload to the server's log.
 */
const TOO_LARGE = { name: '太大.png', mimeType: 'image/png', buffer: Buffer.alloc(3_000_001) };

type Sent = { file?: { name: string } };

/** Chooses three contacts and answers their conversations, in that order. */
async function chooseContacts(page: Page, server: ChatServer) {
  await signIn(page);
  await page.getByText('通讯录', { exact: true }).last().click();
  await page.getByTestId('contacts-view-select').click();
  for (const name of PEOPLE) {
    await page
      .getByTestId(/^contactItem-item-/)
      .filter({ hasText: name })
      .click();
  }
  // At once: the last one counts too.
  await page.getByTestId('contacts-view-group-send').click();
  // Playwright waits for the complete line, so nothing is sent before all three presses have
  // counted.
  await expect(page.getByTestId('group-send-recipients')).toHaveText(
    `正在向：${PEOPLE.join(',')}  等3个人群发消息`,
  );
  // The rules and the log go by room id, while the page shows names. Mapping over `PEOPLE`, not
  // over the answer, keeps the chosen order.
  const { update } = await server.act<{ update: { rid: string; fname: string }[] }>(
    'demo',
    'GET subscriptions.get',
  );
  return PEOPLE.map((name) => update.find(({ fname }) => fname === name)!.rid);
}

async function sendFiles(page: Page, ...files: (typeof PICTURE)[]) {
  await page.getByTestId('messagebox-actions').filter({ visible: true }).click();
  // Has to listen before the press, since the event could otherwise pass unheard. It is awaited
  // only after the click that brings it about.
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('messagebox-attach-library').click();
  await (await chooser).setFiles(files);
  // Both files must stand in the strip before the press, or the message would go out without one
  // of them.
  await expect(page.getByTestId('attachment-strip-item')).toHaveCount(files.length);
  await page.getByTestId('messagebox-send-message').filter({ visible: true }).click();
}

const tasks = (page: Page) => page.getByTestId('group-send-task');

/**
 * The room ids of the uploads in the order of the log. `POST rooms.upload/abc` gives `abc`, and
 * another call gives an empty list that `flatMap` drops. An upload refused by a rule is expected
 * here too.
 */
const readUploads = async (server: ChatServer) =>
  (await server.log()).flatMap(({ call }) => call.match(/^POST rooms\.upload\/(.+)/)?.[1] ?? []);

test('a picture and a text go to three contacts, also past one that fails', async ({ page, server }) => {
  const rids = await chooseContacts(page, server);
  // Each rule strikes once: the first text that is sent fails, and later the picture for the
  // second contact. As they name different calls, sending the text leaves the upload rule unused.
  await server.control('POST', 'rules', {
    rules: [
      { call: `POST rooms.upload/${rids[1]}`, status: 500, times: 1 },
      { call: 'POST chat.sendMessage', status: 400, body: { success: false }, times: 1 },
    ],
  });
  await page.getByTestId('messagebox-input').filter({ visible: true }).fill('/新年快乐');
  await page.getByTestId('messagebox-send-message').filter({ visible: true }).click();
  await expect(tasks(page)).toContainText('成功:2');
  await expect(tasks(page)).toContainText('失败:1');

  await sendFiles(page, PICTURE, TOO_LARGE);
  // The text was task 0, so the picture is task 1 and the large file task 2. The `$` allows no
  // further name after the one that failed.
  await expect(tasks(page).nth(1)).toHaveText(/成功:2.?失败:1未收到：罗毅$/u);
  await expect(tasks(page).nth(2)).toContainText('文件尺寸过大或文件类型不支持上传');
  // Equality with `rids` says three things: the failure did not stop the third room, no upload was
  // tried twice, and the large file was not sent.
  expect(await readUploads(server)).toEqual(rids);

  const readFiles = async (roomId: string) => {
    const params = { roomId, count: 1 };
    const { messages } = await server.act<{ messages: Sent[] }>('demo', 'GET im.history', params);
    return messages.flatMap(({ file }) => file?.name ?? []);
  };
  const [first, second, third] = await Promise.all(rids.map(readFiles));
  expect(first).toEqual([PICTURE.name]);
  expect(second).toEqual([]);
  expect(third).toEqual(first);
});

test('who leaves a group send stops it, and hears whom it did not reach', async ({ page, server }) => {
  const rids = await chooseContacts(page, server);
  // Holds the send at the second room for 1.5 seconds, which leaves time to go back before the
  // third one's turn.
  await server.control('POST', 'rules', {
    rules: [{ call: `POST rooms.upload/${rids[1]}`, delay: 1500, times: 1 }],
  });
  await sendFiles(page, PICTURE);
  await expect(tasks(page)).toContainText('任务2');
  await page.goBack();
  await expect(page.getByTestId('contacts-view-group-send')).toBeVisible();
  // The contact whose upload is under way when the sender leaves is reported along with the one
  // not yet begun.
  await expect(page.getByRole('alert')).toContainText(`未收到：${PEOPLE[1]}, ${PEOPLE[2]}`);
  // Longer than the second room would have taken.
  await page.waitForTimeout(2500);
  // Rules out the third room alone. The second upload may well be in the log, as it had been
  // called before the sender left.
  expect(await readUploads(server)).not.toContain(rids[2]);
});

test('a text reaches everybody though its sender leaves, and what fails is told', async ({
  page,
  server,
}) => {
  const rids = await chooseContacts(page, server);
  const call = 'POST chat.sendMessage';
  // The outcome expected below has the rules used up one call at a time: the first text waits a
  // second, the second is refused, the third goes through.
  await server.control('POST', 'rules', {
    rules: [
      { call, delay: 1000 },
      { call, status: 400, body: { success: false } },
    ],
  });
  const field = page.getByTestId('messagebox-input').filter({ visible: true });
  await field.fill('明天放假');
  // Back to those chosen, and on.
  await page.goBack();
  await page.getByTestId('contacts-view-group-send').click();
  await expect(field).toHaveValue('明天放假');
  await page.getByTestId('messagebox-send-message').filter({ visible: true }).click();
  // Still zero, so the page is left while the first text is held back.
  await expect(tasks(page)).toContainText('成功:0');
  await page.goBack();
  await expect(page.getByText(`1个对话没有收到群发消息：${PEOPLE[1]}`)).toBeVisible();
  const readText = async (roomId: string) => {
    const params = { roomId, count: 1 };
    const { messages } = await server.act<{ messages: { msg: string }[] }>('demo', 'GET im.history', params);
    return messages[0]?.msg;
  };
  const texts = await Promise.all(rids.map(readText));
  // Compared as true or false, because the newest message of the refused room is whatever stood
  // there before.
  expect(texts.map((text) => text === '明天放假')).toEqual([true, false, true]);
});
