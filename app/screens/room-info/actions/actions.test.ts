/** @jest-environment node */
import { calm, disturb, getCalls, logIn, openTestServer, until } from '@/sync/testSession';

import { Q } from '@nozbe/watermelondb';

import { store } from '@/store';
import type { ServerContext } from '@/sync/context';

import { findTeams } from './findTeams';
import { toggleEncrypted } from './toggleEncrypted';

let url: string;
let context: ServerContext;

/**
 * Answers undefined while the room isn't in the database yet, so `until` can ask again.
 */
async function findRoom(name: string) {
  const query = context.database.get('subscriptions').query(Q.where('fname', name));
  return (await query.fetch())[0];
}

beforeAll(async () => {
  url = await openTestServer();
  context = await logIn(url);
  await until(() => findRoom('给新灯起名字'));
  // `findTeams` reads this permission from the store without waiting for it.
  await until(() => store.getState().permissions['add-team-channel']);
});

test('the switch of a room’s encryption moves at once, and back when the server refuses', async () => {
  const room = (await findRoom('给新灯起名字'))!;
  await toggleEncrypted(context, room, true);
  expect(room.encrypted).toBe(true);

  const call = 'method saveRoomSettings';
  // The delay holds the refusal back, so that the value already switched can be seen before the
  // answer.
  await disturb(url, { call, body: { result: false }, delay: 60_000 });
  const toggling = toggleEncrypted(context, room, false);
  // The first call is that of the switch to `true`; the second shows that this request has reached
  // the server too.
  await until(async () => !room.encrypted && (await getCalls(url, call)).length === 2);
  await calm(url);
  await toggling;
  expect(room.encrypted).toBe(true);
});

test.each([
  { text: '', found: ['晨雾项目组'] },
  { text: '雾项', found: ['晨雾项目组'] },
  { text: '客户体验', found: [] },
])('of the teams with "$text" those are offered that the user may add rooms to', async ({ text, found }) => {
  const teams = await findTeams(context, text);
  expect(teams.map(({ fname }) => fname)).toEqual(found);
  // Each team stands under its own id, not the id of its room, since moving a room needs the
  // former.
  expect(teams.every(({ rid }) => rid === 'mist-team')).toBe(true);
});
