/** @jest-environment node */
import { getCalls, logIn, openTestServer, until } from '@/sync/testSession';

import { Q } from '@nozbe/watermelondb';

import * as buildSettings from '@/platform/buildSettings';

import { getParent } from './inviter';

test('only members of the built-in server are asked after, and an inviter who was put away stays so', async () => {
  const url = await openTestServer();
  // There nobody has talked with anybody.
  await fetch(`${url}/_control/reset`, { method: 'POST', body: JSON.stringify({ seed: 'empty' }) });
  const asked = () => getCalls(url, 'GET /app_v1/member/my_parent');
  jest.replaceProperty(buildSettings, 'WEB_BASE_DOMAIN', `${url}/`);
  const { client, database } = await logIn(url, 'second');
  await getParent();
  expect(await asked()).toHaveLength(0);

  jest.replaceProperty(buildSettings, 'BASE_API_URL', url);
  await getParent();
  expect(await asked()).toHaveLength(1);
  await until(async () => (await getCalls(url, 'POST im.create')).length);
  expect(await getCalls(url, 'POST im.create')).toEqual([{ username: 'demo' }]);

  const rooms = database.get('subscriptions').query(Q.where('t', 'd'), Q.where('name', 'demo'));
  await until(async () => (await rooms.fetch())[0]?.open);
  const [room] = await rooms.fetch();
  await client.hideRoom(room!.rid, 'd');
  await until(async () => !(await rooms.fetch())[0]?.open);
  await getParent();
  expect(await asked()).toHaveLength(2);
  expect(await getCalls(url, 'POST im.create')).toHaveLength(1);
});
