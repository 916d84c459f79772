import type { Services } from '../domains/services';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { post } from './posting';

/** Lets somebody in, by their own wish or by that of a member, and into the rooms that go with a team. */
export function beginMembership(
  services: Services,
  workspace: Workspace,
  room: Room,
  user: User,
  by: User = user,
) {
  const { rooms, messages } = workspace;
  if (rooms.membership(room._id, user._id)) return;
  const now = new Date();
  // Whoever made the room and left it comes back as one among others.
  const subscription = rooms.join(room, user, { ts: now, roles: [] });
  messages.markRead(subscription, now);
  services.news.subscription(subscription, 'inserted');
  const ownWish = room.prid ? 'ut' : 'uj';
  post(services, workspace, room, by, { t: by === user ? ownWish : 'au', msg: user.username });
  if (!room.teamMain) return;
  for (const other of rooms.inTeam(room.teamId)) {
    if (other.teamDefault) beginMembership(services, workspace, other, user, by);
  }
}
