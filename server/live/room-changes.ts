/*
 * Opens rooms and changes them, keeping the copies of room fields in the subscriptions in step.
 * Subscriptions are sent before the room in both cases.
 */
import type { Services } from '../domains/services';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';

/** What subscriptions repeat of their room. */
const REPEATED = ['t', 'name', 'fname', 'teamId', 'teamMain'] as const;

/** A new room with its first members. */
export function openRoom(
  { news }: Services,
  workspace: Workspace,
  creator: User,
  members: User[],
  given: Pick<Room, 't'> & Partial<Omit<Room, 'u'>>,
): Room {
  const { rooms } = workspace;
  const room = rooms.create(creator, given);
  // The Set keeps a creator who is also listed as a member from joining twice. Joining comes
  // before the room's news, which finds its recipients through the subscriptions.
  for (const user of new Set([creator, ...members])) news.subscription(rooms.join(room, user), 'inserted');
  news.room(workspace, room, 'inserted');
  return room;
}

/** Changes a room and tells its members. */
export function changeRoom({ news }: Services, workspace: Workspace, room: Room, changes: Partial<Room>) {
  Object.assign(room, changes);
  // Testing with "in" also carries over a field that is being set to undefined, which a test of
  // its value would miss.
  const repeated = REPEATED.filter((field) => field in changes).map((field) => [field, changes[field]]);
  if (repeated.length > 0) {
    for (const subscription of workspace.rooms.subscriptionsIn(room._id)) {
      Object.assign(subscription, Object.fromEntries(repeated));
      news.subscription(subscription);
    }
  }
  news.room(workspace, room);
}
