/** @jest-environment node */
import { Platform } from 'react-native';

import i18n from '@/i18n';
import * as buildSettings from '@/platform/buildSettings';
import { network } from '@/platform/network';
import { startServer, type RunningServer } from '../../server';
import { getLoginServices, getServerInfo, getWebsocketInfo } from './serverCheck';
import { installTestNetwork, openGateway } from './testNetwork';

// Runs as the file loads, since it replaces the global `fetch` that both the checks and `control`
// use.
installTestNetwork();

let server: RunningServer;
// Started anew for each test, because tests change how it answers.
beforeEach(async () => {
  server = await startServer({ control: true });
});
afterEach(() => server.stop());

const control = (path: string, body: object) =>
  fetch(`${server.url}/_control/${path}`, { method: 'POST', body: JSON.stringify(body) });
const answerWith = (call: string, body: unknown, status = 200) =>
  control('rules', { rules: [{ call, body, status }] });

const notAServer = () => i18n.t('Not_ZN_Server', { contact: i18n.t('Contact_your_server_admin') });

it('takes a chat server with sockets', async () => {
  expect(await getServerInfo({ server: server.url })).toMatchObject({ success: true, version: '3.18.2' });
  expect(await getWebsocketInfo({ server: server.url })).toEqual({ success: true });
});

test('an address that leads on is left for where it leads, but never for one without encryption', async () => {
  const gateway = await openGateway(server.url);
  const asked = { server: gateway.url };
  expect(await getServerInfo({ server: server.url })).toMatchObject({ goal: undefined });
  // The gateway's 301 is followed because no basic auth is given. The goal is the final address
  // with "/api/info" cut off its end.
  expect(await getServerInfo(asked)).toMatchObject({ success: true, goal: server.url });

  // The operator's keeps the address that it is known by.
  const operator = jest.replaceProperty(buildSettings, 'BASE_API_URL', `${server.url}/`);
  // The trailing slash tells the two apart: an address cut from the response has none, while
  // `operatorServer()` gives back `BASE_API_URL` as written.
  expect(await getServerInfo(asked)).toMatchObject({ goal: `${server.url}/` });
  operator.restore();
  gateway.close();

  // `url` is where the redirects ended. From https to http the goal is dropped, yet the check
  // itself succeeds.
  const answer = { url: 'http://chat.example/api/info', status: 200, text: async () => '{"success":true}' };
  const request = jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(answer as Response);
  expect(await getServerInfo({ server: 'https://chat.example' })).toEqual({ success: true, goal: undefined });
  request.mockRestore();
});

// Each row fails at another step: "<html>" in `JSON.parse`, the second for want of `success:
// true`, "null" parses but is no record, and "latest" holds no number that `coerce` could make a
// version of.
test.each([
  ['the page of another site', '<html>', 200],
  ['a reply without success', { version: '3.0.0' }, 200],
  ['no record at all', 'null', 200],
  ['a version that is none', { success: true, version: 'latest' }, 200],
])('refuses %s', async (_name, body, status) => {
  await answerWith('GET /api/info', body, status);
  expect(await getServerInfo({ server: server.url })).toEqual({ success: false, message: notAServer() });
});

// The status is looked at before the body is parsed. The other way round, this HTML would pass for
// the page of some other site.
test.each([429, 502, 503])('does not judge a server that answers %i', async (status) => {
  await answerWith('GET /api/info', '<h1>Come back later</h1>', status);
  expect(await getServerInfo({ server: server.url })).toEqual({
    success: false,
    message: i18n.t('Server_busy'),
  });
});

it('names the version of a server that is too old', async () => {
  await control('info', { version: '0.69.0' });
  const info = await getServerInfo({ server: server.url });
  // The server's own version has to come before the oldest one accepted; `[^]*` also spans line
  // breaks.
  expect(info).toEqual({ success: false, message: expect.stringMatching(/0\.69\.0[^]*0\.70\.0/) });
});

// The same dead line counts differently: the info check fails, the socket check passes because
// only a 400 counts against a server, and the login services come out empty.
it('has words for a server that cannot be reached', async () => {
  await control('sockets', { action: 'down' });
  expect(await getServerInfo({ server: server.url })).toEqual({ success: false, message: '网络异常' });
  expect(await getWebsocketInfo({ server: server.url })).toEqual({ success: true });
  expect(await getLoginServices({ server: server.url })).toEqual({});
});

// The last row has 400 inside its port, 14001. Only a 400 standing by itself is a refusal, which
// the word boundaries in the pattern see to.
test.each([
  ["Expected HTTP 101 response but was '400 Bad Request'", false],
  ['received bad response code from server 400', false],
  ['Failed to connect to chat.example/10.0.0.2:14001', true],
])('a phone is told "%s" as its socket closes', async (reason, success) => {
  const socket = { close() {} } as unknown as WebSocket;
  const openSocket = jest.spyOn(network, 'openSocket').mockReturnValueOnce(socket);
  const checked = getWebsocketInfo({ server: server.url });
  // The handlers are already set, as `getWebsocketInfo` opens its socket before it first waits.
  // The error alone must not settle the check, because the reason comes with the close.
  socket.onerror!(new Event('error'));
  socket.onclose!({ reason } as CloseEvent);
  expect(await checked).toMatchObject({ success });
  openSocket.mockRestore();
});

it('offers the services that it can log in with', async () => {
  // "company" counts as custom because a missing `showButton` means true. "hidden" has no button
  // and is in no list, so it drops out like "unheard-of". The SAML service is kept without a
  // button, and goes by its label for want of a name.
  const services = [
    { service: 'github' },
    { service: 'custom', name: 'company', custom: true },
    { service: 'hidden', custom: true, showButton: false },
    { service: 'saml', buttonLabelText: '单点登录', custom: true, showButton: false },
    { service: 'unheard-of' },
  ];
  await answerWith('GET settings.oauth', { success: true, services });
  const offered = await getLoginServices({ server: server.url });
  expect(Object.entries(offered).map(([name, { authType }]) => [name, authType])).toEqual([
    ['github', 'oauth'],
    ['company', 'oauth_custom'],
    ['单点登录', 'saml'],
  ]);
});

it('says that phones need https where the system refuses the address', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  // The request has to fail first: whether the address needs encryption is asked only after that.
  await control('sockets', { action: 'down' });
  const info = await getServerInfo({ server: server.url });
  expect(info).toEqual({ success: false, message: expect.stringContaining('https://') });
});
