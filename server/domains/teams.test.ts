/** @jest-environment node */
import { findSeed } from '../seeds';
import { act, start, stop } from '../test-client';

// Runs after a failed test too, so each test can start its own server without ending it itself.
afterEach(stop);

/**
 * Ids come from the seed, looked up here before a server runs. A team made during a test is not in
 * it, so its ids are taken from the answer instead.
 */
const { rooms, users } = findSeed('demo')();
const roomId = (name: string) => rooms.named(name)?._id ?? '';
const userId = (name: string) => users.named(name)?._id ?? '';
/**
 * Sorted, so that expectations don't hang on the order in which the server lists rooms; `more`
 * adds query fields such as `type`.
 */
const namesIn = async (as: string, teamId: string, more = {}) =>
  (await act(as, 'GET teams.listRooms', { teamId, ...more })).rooms.map(({ name }: any) => name).sort();
/**
 * Asks as the member whose subscriptions are in question, since the call has no parameter that
 * names another user.
 */
const belongs = async (as: string, rid: string) =>
  (await act(as, 'GET subscriptions.get', {})).update.some((found: any) => found.rid === rid);

it('creates a team once, with rooms that its members join by themselves', async () => {
  await start();
  const create = (name: string) =>
    act('demo', 'POST teams.create', {
      name,
      users: ['second', 'agent'],
      type: 1,
      room: { readOnly: false },
    });
  const { team } = await create('海外组');
  expect(team).toMatchObject({ name: '海外组', type: 1, roomId: expect.any(String) });
  // The second name belongs to a plain room, hence another error. A pattern with ^ and $ pins the
  // whole message, where a string would match any part of it.
  await expect(create('海外组')).rejects.toThrow(/^team-name-already-exists$/);
  await expect(create('读书会')).rejects.toThrow(/^room-name-already-exists$/);

  const rid = roomId('lamp-names');
  const add = (as: string, id: string) => act(as, 'POST teams.addRooms', { teamId: team._id, rooms: [id] });
  await expect(add('second', rid)).rejects.toThrow('Not allowed');
  await expect(add('demo', roomId('lunch'))).rejects.toThrow(/^error-no-owner-channel$/);
  await add('demo', rid);
  await expect(add('demo', rid)).rejects.toThrow('room-already-on-team');
  // The agent is in the team, yet the list stays empty until the room is made a default one.
  expect(await namesIn('agent', team._id)).toEqual([]);
  await act('demo', 'POST teams.updateRoom', { roomId: rid, isDefault: true });
  expect(await namesIn('agent', team._id, { type: 'autoJoin' })).toEqual(['lamp-names']);
  // Admin is added to the team's main room alone; the default room has to follow from that.
  await act('demo', 'method addUsersToRoom', [{ rid: team.roomId, users: ['admin'] }]);
  expect(await belongs('admin', rid)).toBe(true);
  await act('demo', 'POST teams.removeRoom', { teamId: team._id, roomId: rid });
  expect(await namesIn('demo', team._id)).toEqual([]);
});

it('lets members leave with the rooms they choose, but no room without an owner', async () => {
  await start();
  // The same text serves as the team's id, as `teamName` when leaving and as the name of the main
  // room.
  const teamId = 'popup-team';
  const listed = await act('demo', 'GET teams.listRoomsOfUser', { teamId, userId: userId('demo') });
  expect(listed.rooms.map(({ name, isLastOwner }: any) => [name, isLastOwner]).sort()).toEqual([
    ['popup-chengdu', false],
    ['popup-hangzhou', true],
  ]);
  const leave = (names: string[]) =>
    act('demo', 'POST teams.leave', { teamName: teamId, rooms: names.map(roomId) });
  // One refused room stops the whole call: popup-chengdu has another owner and could be left, but
  // demo is still in it afterwards.
  await expect(leave(['popup-hangzhou', 'popup-chengdu'])).rejects.toThrow('error-you-are-last-owner');
  expect(await belongs('demo', roomId('popup-chengdu'))).toBe(true);
  await leave(['popup-chengdu']);
  // The chosen room and the main room are left, while popup-hangzhou, which was not chosen, is
  // kept.
  expect([
    await belongs('demo', roomId('popup-chengdu')),
    await belongs('demo', roomId('popup-hangzhou')),
    await belongs('demo', roomId('popup-team')),
  ]).toEqual([false, true, false]);

  const remove = (as: string, who: string) =>
    act(as, 'POST teams.removeMember', { teamId, userId: userId(who) });
  await expect(remove('songyu', 'bailu')).rejects.toThrow('Not allowed');
  await expect(remove('hejing', 'hejing')).rejects.toThrow(/^last-owner-can-not-be-removed$/);
  // Depends on the steps above: demo has already left the team by now.
  await expect(remove('hejing', 'demo')).rejects.toThrow(/^member-does-not-exist$/);
  await remove('hejing', 'bailu');
});

it('ends a team, deleting only rooms that the user may delete', async () => {
  await start();
  const teamId = 'mist-team';
  const end = (names: string[]) =>
    act('demo', 'POST teams.delete', { teamId, roomsToRemove: names.map(roomId) });
  // mist-sketches comes first in the list and may be deleted, so this fails if rooms are deleted
  // before all of them are checked.
  await expect(end(['mist-sketches', 'mist-launch'])).rejects.toThrow('Not allowed');
  expect(await belongs('demo', roomId('mist-sketches'))).toBe(true);
  await end(['mist-sketches']);
  expect(await belongs('demo', roomId('mist-sketches'))).toBe(false);
  // The room that was not named outlives the team and loses its link to it.
  const { room } = await act('demo', 'GET rooms.info', { roomId: roomId('mist-launch') });
  expect(room.teamId).toBeUndefined();
});

it('turns a group into a team and back', async () => {
  await start();
  const rid = roomId('lamp-names');
  await act('demo', 'POST groups.convertToTeam', { roomId: rid, roomName: 'lamp-names' });
  const { teams } = await act('demo', 'GET teams.list', {});
  const team = teams.find((found: any) => found.roomId === rid);
  // The main room itself does not count among the team's rooms.
  expect(team).toMatchObject({ numberOfUsers: 3, rooms: 0 });
  await act('demo', 'POST teams.convertToChannel', { teamId: team._id });
  const { room } = await act('demo', 'GET rooms.info', { roomId: rid });
  expect(room).not.toHaveProperty('teamMain');
});
