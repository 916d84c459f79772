/** @jest-environment node */
import { act, calm, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import * as alerts from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { store } from '@/store';
import { deleteRoom, leaveRoom } from '@/store/actions/room';

import type { ServerContext } from '../context';

const alert = jest.spyOn(alerts, 'showErrorAlert').mockImplementation(() => {});
/**
 * The listeners below stay for the whole run and push into these same arrays, so they are emptied
 * in place between tests and not replaced.
 */
const toasts: string[] = [];
AppEventEmitter.on('Toast', ({ message }) => toasts.push(message));
const removed: string[] = [];
AppEventEmitter.on('ROOM_REMOVED', ({ rid }) => removed.push(rid));

/**
 * Resolves once room.ending in the store has no keys. It says nothing of the outcome: tests of
 * refused calls wait for it too.
 */
const isDone = () => until(() => !Object.keys(store.getState().room.ending).length);

let url: string;
let context: ServerContext;

async function findRoom(name: string) {
  const query = context.database.get('subscriptions').query(Q.where('fname', name));
  return (await query.fetch())[0];
}
/**
 * A plain copy of what the actions take, so that a test can still compare the rid after the record
 * has gone from the database.
 */
const toLeave = ({ rid, t, name, teamId }: SubscriptionRecord) => ({ rid, t, name, teamId });

// All tests share one server and one login. Each therefore works on rooms of its own, since those
// left or deleted in one test are missing in the next.
beforeAll(async () => {
  url = await openTestServer();
  context = await logIn(url);
  await until(() => findRoom('周末去爬山'));
});
beforeEach(() => {
  alert.mockClear();
  toasts.length = removed.length = 0;
});

test('a room that the user leaves goes without an alert, however often it was asked for', async () => {
  const room = toLeave((await findRoom('周末去爬山'))!);
  // The delay keeps the first request open while the second is dispatched. A single toast then
  // shows that the repeated wish was not carried out twice.
  await disturb(url, { call: 'POST channels.leave', delay: 200 });
  store.dispatch(leaveRoom('channel', room));
  store.dispatch(leaveRoom('channel', room));
  await isDone();
  await calm(url);
  expect(await findRoom('周末去爬山')).toBeUndefined();
  expect(toasts).toEqual([i18n.t('Left_The_Room_Successfully')]);
  expect(removed).toEqual([]);
  expect(alert).not.toHaveBeenCalled();
});

test('of two rooms that are left at once neither is told to be taken away', async () => {
  const names = ['草木染体验营', '读书会'];
  const rooms = [];
  for (const name of names) {
    // The admin creates the rooms and so owns them, which lets the other member leave without
    // being the last owner.
    const { channel } = await act<{ channel: { _id: string } }>(url, 'admin', 'POST channels.create', {
      name: `${name}二`,
      members: ['demo'],
    });
    rooms.push({ rid: channel._id, t: 'c', name: `${name}二` });
  }
  const isStored = async () => (await Promise.all(names.map((name) => findRoom(`${name}二`)))).every(Boolean);
  // Both rooms have to be in the database before they are left, or there would be nothing there to
  // take away.
  await until(isStored);
  // Just one of the two calls is held for a second, so the other leaving ends while this one is
  // still under way. Neither may then be mistaken for a removal by somebody else.
  await disturb(url, { call: 'POST channels.leave', delay: 1000, times: 1 });
  for (const room of rooms) store.dispatch(leaveRoom('channel', room));
  await isDone();
  await calm(url);
  expect(toasts).toHaveLength(2);
  expect(removed).toEqual([]);
});

test('the last owner is told why they can’t leave; when somebody else ends it, that is told too', async () => {
  const room = toLeave((await findRoom('福建门店联络群'))!);
  store.dispatch(leaveRoom('channel', room));
  await isDone();
  expect(alert.mock.calls).toEqual([[i18n.t('error-you-are-last-owner'), i18n.t('Oops')]]);
  expect(toasts).toEqual([]);

  // The refused leaving has changed nothing, so the room is still there to be deleted. This time
  // the user has not asked for it, and ROOM_REMOVED is due.
  await act(url, 'admin', 'POST channels.delete', { roomId: room.rid });
  await until(() => removed.length);
  expect(removed).toEqual([room.rid]);
});

test('who leaves a room that is just being taken away is told that it is gone, not that this failed', async () => {
  const room = toLeave((await findRoom('今天吃什么'))!);
  // The refusal comes only after 1.5 seconds, which gives the admin's deletion below time to get
  // through first. By then the room is gone, and an alert about the failed leaving would mislead.
  await disturb(url, { call: 'POST channels.leave', status: 400, delay: 1500 });
  store.dispatch(leaveRoom('channel', room));
  await act(url, 'admin', 'POST channels.delete', { roomId: room.rid });
  await isDone();
  await calm(url);
  expect(removed).toEqual([room.rid]);
  expect(alert).not.toHaveBeenCalled();
});

test('a cancelled second factor leaves all as it was', async () => {
  const room = toLeave((await findRoom('给新灯起名字'))!);
  // Stands in for a user who closes the prompt as soon as it opens. The totp-required reply below
  // is what brings it up.
  AppEventEmitter.on('TWO_FACTOR', ({ cancel }) => cancel());
  const body = { success: false, errorType: 'totp-required', details: { method: 'totp' } };
  await disturb(url, { call: 'POST groups.delete', status: 400, body });
  store.dispatch(deleteRoom('channel', room));
  await isDone();
  await calm(url);
  expect(await findRoom('给新灯起名字')).toBeTruthy();
  // A cancelled prompt is the user's own choice, so it counts neither as a success nor as a
  // failure: no toast, no removal and no alert.
  expect([toasts, removed, alert.mock.calls]).toEqual([[], [], []]);
});

test('a team is left with the chosen rooms, all of them silently', async () => {
  const team = toLeave((await findRoom('城市快闪店'))!);
  const reply = await context.client.teamListRoomsOfUser({
    teamId: team.teamId,
    userId: store.getState().login.user.id!,
  });
  // Rooms whose last owner is the user are left out, since leaving those is refused. The test data
  // has to hold exactly one other room in this team.
  const selected = reply.rooms.filter(({ isLastOwner }) => !isLastOwner).map(({ _id }) => _id);
  expect(selected).toHaveLength(1);
  store.dispatch(leaveRoom('team', team, selected));
  await isDone();
  expect(await getCalls(url, 'POST teams.leave')).toEqual([{ teamName: team.name, rooms: selected }]);
  expect(toasts).toEqual([i18n.t('Left_The_Team_Successfully')]);
  expect(removed).toEqual([]);
  // The chosen room must be gone from the database along with its team, though only the team's
  // leaving was asked for and ROOM_REMOVED was not emitted for either.
  expect(
    await context.database
      .get('subscriptions')
      .query(Q.where('id', Q.oneOf(selected)))
      .fetchCount(),
  ).toBe(0);
});
