/*
 * Takes single members out of rooms and takes whole rooms away, and tells the clients concerned.
 * Recipients of room news are found through the room's subscriptions, so the order of removal and
 * news matters in both cases.
 */
import type { Services } from '../domains/services';
import type { Room, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { post } from './posting';

/** Ends a membership, by the member's own wish or by that of somebody else. */
export function endMembership(
  services: Services,
  workspace: Workspace,
  subscription: Subscription,
  by: User,
) {
  const { rooms } = workspace;
  const room = rooms.get(subscription.rid);
  // The news afterwards still reaches the one who left, since it is addressed by the user id in
  // the subscription record itself.
  rooms.leave(subscription);
  services.news.subscription(subscription, 'removed');
  const isOwnWish = by._id === subscription.u._id;
  if (room) post(services, workspace, room, by, { t: isOwnWish ? 'ul' : 'ru', msg: subscription.u.username });
}

export function removeRoom({ news }: Services, workspace: Workspace, room: Room) {
  const { rooms, messages } = workspace;
  // Kept for the last step, which runs after the room is gone. The room's own news must precede
  // rooms.remove, because it looks the members up again.
  const members = rooms.subscriptionsIn(room._id);
  news.room(workspace, room, 'removed');
  rooms.remove(room);
  messages.removeIn(room._id);
  workspace.roomPictures.delete(room._id);
  for (const subscription of members) news.subscription(subscription, 'removed');
}

export function isLastOwner({ rooms }: Workspace, { rid, u, roles }: Subscription): boolean {
  // A sole member has no others, so the answer is false even for an owner.
  const others = rooms.subscriptionsIn(rid).filter((other) => other.u._id !== u._id);
  return (
    roles.includes('owner') && others.length > 0 && !others.some((other) => other.roles.includes('owner'))
  );
}
