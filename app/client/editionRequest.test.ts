/** @jest-environment node */
import { startServer, type RunningServer } from '../../server';
import { requestEdition } from './editionRequest';
import { installTestNetwork } from './testNetwork';

installTestNetwork();

let server: RunningServer;
beforeAll(async () => {
  server = await startServer({ control: true });
});
afterAll(() => server.stop());

const setRule = (rule: object) =>
  fetch(`${server.url}/_control/rules`, { method: 'POST', body: JSON.stringify({ rules: [rule] }) });

const call = 'GET rooms.list';
/**
 * A rejection becomes the resolved value, so one table can match replies and refusals alike.
 */
const request = () => requestEdition<any>(server.url, { path: 'rooms.list' }).catch((error) => error);

// A 400 keeps the server's own `error` text; '<html>' can't be parsed, so the general text takes
// its place. For 401 and 404 the text comes from the status, whatever the body.
test.each([
  [400, { error: '验证码错误' }, { code: 400, msg: '验证码错误' }],
  [400, '<html>', { code: 400, msg: '网络异常' }],
  [401, {}, { code: 401, msg: '未登录' }],
  [404, {}, { code: 404, msg: '无此url' }],
  [200, { total: 1 }, { total: 1 }],
])('status %s with %j', async (status, body, expected) => {
  await setRule({ call, status, body });
  expect(await request()).toMatchObject(expected);
});

test.each([
  [200, '<html>', '返回数据格式错误'],
  [502, '<html>', '网络异常'],
])('status %s with %j fails with a text', async (status, body, text) => {
  await setRule({ call, status, body });
  // Only a part is compared, since for 502 the address follows the text.
  expect((await request()).message).toContain(text);
});

// '<html>' gives no reply to read, but {} does: 504 counts here only for being above 500.
test.each([
  [200, '<html>'],
  [502, '<html>'],
  [504, {}],
])('status %s with %j leaves open whether something was done for good', async (status, body) => {
  await setRule({ call, status, body });
  const final = requestEdition(server.url, { path: 'rooms.list', isFinal: true });
  await expect(final).rejects.toMatchObject({ textKey: 'Answer_missing' });
});

it('leaves that open too where the connection breaks', async () => {
  // The fetch itself rejects, so no status is ever looked at.
  const final = requestEdition('http://localhost:1', { path: 'rooms.list', isFinal: true });
  await expect(final).rejects.toMatchObject({ textKey: 'Answer_missing' });
});

it('gives up after five seconds, but what is done for good is not called failed', async () => {
  // 6000 ms lies between the usual limit of 5000 and the 20000 of a final request, so one delay
  // ends the first and lets the second through.
  await setRule({ call, delay: 6000, status: 200, body: { total: 1 }, times: 2 });
  const final = requestEdition(server.url, { path: 'rooms.list', isFinal: true });
  expect((await request()).message).toBe('请求超时');
  expect(await final).toEqual({ total: 1 });
  await setRule({ call, delay: 60_000 });
  // The limit given here replaces the 20000, so the abort comes after 100 ms.
  const unanswered = requestEdition(server.url, { path: 'rooms.list', isFinal: true, limit: 100 });
  await expect(unanswered).rejects.toMatchObject({ textKey: 'Answer_missing' });
});
