/** @jest-environment node */
import { act, logIn, openTestServer, turn, until } from '../testSession';

import { store } from '@/store';

test('what another device changed of the user while this one was cut off comes with the next connection', async () => {
  const url = await openTestServer();
  const { client } = await logIn(url);
  await turn(url, 'down');
  await act(url, 'demo', 'POST users.updateOwnBasicInfo', {
    data: { name: '林小舟' },
    customFields: { company: '新公司' },
  });
  await turn(url, 'restore');
  // Saves waiting for the connection to open by itself.
  client.login({ resume: store.getState().login.user.token }).catch(() => {});
  // Where askOwnRecord finds several fields changed, it stores them in a single dispatch. So the
  // name is there as soon as the company is, and needs no wait of its own in the line below.
  await until(() => store.getState().login.user.customFields?.company === '新公司');
  expect(store.getState().login.user.name).toBe('林小舟');
});
