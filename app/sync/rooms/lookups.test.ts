/** @jest-environment node */
import { disturb, logIn, openTestServer } from '../testSession';

import { getRoomSummary } from './lookups';

test('a room that the user has not joined is described by the server', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  const room = { _id: 'outside', name: 'waibu', fname: '外部', t: 'c', usersCount: 3 };
  await disturb(url, { call: 'GET rooms.info', body: { success: true, room } });
  // usersCount is dropped, as getRoomSummary picks its fields one by one. The teamId and
  // joinCodeRequired it returns are undefined here, and toEqual treats such keys as absent.
  const summary = { rid: 'outside', name: 'waibu', fname: '外部', t: 'c' };
  expect(await getRoomSummary(context, 'outside')).toEqual(summary);
});
