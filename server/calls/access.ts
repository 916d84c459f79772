import type { Room, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { CallError } from './errors';

/** Rooms that the user may not see are answered like rooms that don't exist. */
const noRoom = () => new CallError('error-room-not-found', 'The room does not exist or is not open to you');

/** A room whose content the user may read. */
export function readableRoom({ rooms }: Workspace, user: User, rid: unknown): Room {
  const room = rooms.get(String(rid));
  if (!room || !rooms.mayRead(room._id, user)) throw noRoom();
  return room;
}

/** A room that the user belongs to. */
export function joinedRoom(
  { rooms }: Workspace,
  user: User,
  rid: unknown,
): { room: Room; subscription: Subscription } {
  const room = rooms.get(String(rid));
  const subscription = rooms.membership(String(rid), user._id);
  if (!room || !subscription) throw noRoom();
  return { room, subscription };
}
