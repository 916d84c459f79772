/** @jest-environment node */
import { getCalls, logIn, openTestServer, until } from '../testSession';

import { push } from '@/platform/push';

import type { ServerContext } from '../context';
import { followToken, readRegistration, registerDevice, unregisterDevice } from './registeredDevice';

test('a device without a token, or that the server could not register, is told of again, and then no more', async () => {
  const requestToken = jest
    .spyOn(push, 'requestToken')
    .mockRejectedValueOnce(new Error('no network'))
    .mockResolvedValue('token');
  const registerPushToken = jest
    .fn()
    .mockResolvedValueOnce(undefined)
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue(undefined);
  const context = { client: { registerPushToken } } as unknown as ServerContext;
  await registerDevice(context);
  await expect(registerDevice(context)).rejects.toThrow('offline');
  await registerDevice(context);
  await registerDevice(context);
  // Four calls make three reports: undefined when no token came, 'token' when the server failed
  // before it was noted in registered, 'token' again, and nothing the fourth time. The token from
  // the second request is kept, so push was asked twice.
  expect(registerPushToken.mock.calls).toEqual([[undefined], ['token'], ['token']]);
  expect(requestToken).toHaveBeenCalledTimes(2);
});

test('a token that changes while the app runs is told to all servers with a login', async () => {
  const url = await openTestServer();
  let report = (_: string) => {};
  jest.spyOn(push, 'onToken').mockImplementation((listener) => void (report = listener));
  jest.spyOn(push, 'requestToken').mockResolvedValue('first');
  const told = async () => (await getCalls(url, 'POST push.token')).map(({ value }) => value);
  followToken();
  // Clears the request that the test before left in the module. With it still set, 'early' would
  // pass for a changed token.
  await unregisterDevice();
  // Nobody has asked for one.
  report('early');
  await logIn(url);
  await until(async () => (await told()).length);
  // 'first' equals the token already held and is passed over, while 'second' replaces it and sets
  // off renewRegistrations. That makes two reports, not three.
  report('first');
  report('second');
  await until(async () => (await told()).length > 1);
  expect(await told()).toEqual(['first', 'second']);
  expect(await readRegistration(url)).toBe('second');
});
