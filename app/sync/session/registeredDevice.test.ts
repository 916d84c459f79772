import { push } from '@/platform/push';

import type { ServerContext } from '../context';
import { registerDevice } from './registeredDevice';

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
  expect(registerPushToken.mock.calls).toEqual([[undefined], ['token'], ['token']]);
  expect(requestToken).toHaveBeenCalledTimes(2);
});
