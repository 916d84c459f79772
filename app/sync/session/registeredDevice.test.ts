import { push } from '@/platform/push';

import type { ServerContext } from '../context';
import { registerDevice } from './registeredDevice';

test('a device that the server could not register is told of again, and then no more', async () => {
  const requestToken = jest.spyOn(push, 'requestToken').mockResolvedValue('token');
  const registerPushToken = jest
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue(undefined);
  const context = { client: { registerPushToken } } as unknown as ServerContext;
  await expect(registerDevice(context)).rejects.toThrow('offline');
  await registerDevice(context);
  await registerDevice(context);
  expect(registerPushToken.mock.calls).toEqual([['token'], ['token']]);
  expect(requestToken).toHaveBeenCalledTimes(1);
});
