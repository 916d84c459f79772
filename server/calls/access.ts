import type { Room, RoomType, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { CallError, notAllowed } from './errors';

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

/** A room in which the user may do something that not everybody may. */
export function managedRoom(workspace: Workspace, user: User, rid: unknown, permission: string): Room {
  const room = readableRoom(workspace, user, rid);
  if (!isAllowed(workspace, user, room, permission)) throw notAllowed();
  return room;
}

export const isAllowed = (
  { rooms, permissions }: Workspace,
  user: User,
  { _id }: Room,
  permission: string,
): boolean => permissions.allows(permission, user, rooms.membership(_id, user._id));

/** Most calls on rooms exist once for each type, under these names. */
export const families = Object.entries({ channels: 'c', groups: 'p', im: 'd' } satisfies Record<
  string,
  RoomType
>);
/** Those whose members come and go. */
export const openFamilies = families.filter(([, type]) => type !== 'd');

/** Visitors' conversations are read through the calls for channels. */
export function requireFamily({ t }: Room, type: string) {
  requireType({ t: t === 'l' ? 'c' : t }, type);
}

export function requireType({ t }: Pick<Room, 't'>, type: string) {
  if (t !== type) throw new CallError('error-room-not-found', 'The room is of another kind');
}
