/** @jest-environment node */
import { logIn, openTestServer, turn, until } from '../testSession';

import * as serverCheck from '@/client/serverCheck';
import * as buildSettings from '@/platform/buildSettings';
import { network } from '@/platform/network';
import { system } from '@/platform/system';
import { store } from '@/store';

test('a blocked connection is told from a server out of reach, and a page that had one starts anew once', async () => {
  const url = await openTestServer();
  const { client } = await logIn(url);
  // watchForBlock asks for a restart only where servesPage holds, so the build's own answer must
  // not decide here.
  const page = jest.spyOn(buildSettings, 'servesPage').mockReturnValue(true);
  const restartApp = jest.spyOn(system, 'restartApp').mockImplementation(() => {});
  const resume = store.getState().login.user.token;
  const isBlocked = () => store.getState().meteor.isBlocked;
  // Each login opens a connection at once.
  const connect = () => client.login({ resume }).catch(() => {});

  // Only sockets fail. The server still answers getServerInfo, so a failed try raises the count in
  // watchForBlock: 1 after the first, which is not yet a block, and 2, its limit, after the
  // second.
  const openSocket = jest.spyOn(network, 'openSocket').mockImplementation(() => {
    throw new Error('blocked');
  });
  // Closing a connection that was open counts as no failed try; it just sets isOpen to false.
  await turn(url, 'close');
  await until(() => !store.getState().meteor.connected);
  void connect();
  await until(() => openSocket.mock.calls.length === 1);
  expect(isBlocked()).toBe(false);
  void connect();
  await until(isBlocked);
  expect(restartApp).toHaveBeenCalledTimes(1);

  const getServerInfo = jest.spyOn(serverCheck, 'getServerInfo');
  // When the plain call fails too, the same socket failure sets the count back to 0: out of reach,
  // not blocked.
  getServerInfo.mockResolvedValue({ success: false, message: '' });
  void connect();
  await until(() => !isBlocked());

  openSocket.mockRestore();
  await connect();
  expect(store.getState().meteor).toMatchObject({ connected: true, isBlocked: false });
  page.mockRestore();
  restartApp.mockRestore();
  getServerInfo.mockRestore();
});
