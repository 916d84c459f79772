/** @jest-environment node */
import { getCalls, logIn, openTestServer, until } from '@/sync/testSession';

import * as buildSettings from '@/platform/buildSettings';

import { getParent } from './inviter';

test('only members of the built-in server are asked after', async () => {
  const url = await openTestServer();
  const asked = () => getCalls(url, 'GET /app_v1/member/my_parent');
  jest.replaceProperty(buildSettings, 'WEB_BASE_DOMAIN', `${url}/`);
  await logIn(url, 'second');
  await getParent();
  expect(await asked()).toHaveLength(0);

  jest.replaceProperty(buildSettings, 'BASE_API_URL', url);
  await getParent();
  expect(await asked()).toHaveLength(1);
  await until(async () => (await getCalls(url, 'POST im.create')).length);
  expect(await getCalls(url, 'POST im.create')).toEqual([{ username: 'demo' }]);
});
