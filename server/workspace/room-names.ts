import { CallError } from '../calls/errors';
import type { Rooms } from './rooms';
import type { Room } from './types';

/** The room that shows a name already. Discussions are told apart by the room they belong to. */
export const findNamesake = (rooms: Rooms, name: string, ownId?: string): Room | undefined =>
  rooms
    .all()
    .find(
      (room) =>
        room.t !== 'd' && !room.prid && room._id !== ownId && (room.fname ?? room.name) === name.trim(),
    );

/** What a room is shown as, and what it is called in addresses and mentions. */
export function readRoomName(
  rooms: Rooms,
  given: unknown,
  ownId?: string,
): Required<Pick<Room, 'name' | 'fname'>> {
  const fname = typeof given === 'string' ? given.trim() : '';
  const base = fname.replace(/[^\p{L}\p{N}_.-]+/gu, '-').replace(/^-+|-+$/g, '');
  if (!base) {
    throw new CallError('error-invalid-room-name', `「${fname}」不能用作名称，请至少包含一个字或字母`, {
      details: { room_name: fname },
    });
  }
  const namesake = findNamesake(rooms, fname, ownId);
  if (namesake) {
    const [id, kind] = namesake.archived
      ? ['error-archived-duplicate-name', 'An archived channel']
      : ['error-duplicate-channel-name', 'A channel'];
    throw new CallError(id, `${kind} with name '${fname}' exists`, {
      details: { channel_name: fname, room_name: fname },
    });
  }
  const taken = new Set(rooms.all().flatMap(({ _id, name }) => (_id === ownId ? [] : (name ?? []))));
  let name = base;
  for (let next = 1; taken.has(name); next++) name = `${base}-${next}`;
  return { name, fname };
}
