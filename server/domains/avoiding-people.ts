/*
 * Lets a member block the other one in a direct room, or ignore single members of a room. Both are
 * kept as fields on subscriptions, and each changed subscription is announced.
 */
import { joinedRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import { asRecord } from '../calls/params';
import type { Services } from './services';

/** Whom a user does not want to hear from. */
export function addAvoidingPeople({ calls, news }: Services) {
  for (const [method, isBlocked] of [
    ['blockUser', true],
    ['unblockUser', false],
  ] as const) {
    calls.method(method, ({ workspace, user }, given) => {
      const { rid, blocked } = asRecord(given);
      const { room, subscription } = joinedRoom(workspace, user, rid);
      const other = workspace.rooms.membership(room._id, String(blocked));
      // The last test catches users who give their own id.
      if (room.t !== 'd' || room.uids?.length !== 2 || !other || other === subscription) {
        throw new CallError('error-invalid-room', 'Only the other one of two can be blocked');
      }
      // Each side has its own mark: blocker for the one who blocks, blocked for the other.
      subscription.blocker = isBlocked;
      other.blocked = isBlocked;
      news.subscription(subscription);
      news.subscription(other);
      return true;
    });
  }

  calls.rest('GET chat.ignoreUser', ({ workspace, user, query }) => {
    const { room, subscription } = joinedRoom(workspace, user, query.get('rid'));
    const userId = query.get('userId') ?? '';
    if (!workspace.rooms.membership(room._id, userId) || userId === user._id) {
      throw new CallError('error-invalid-user', 'There is no such other member');
    }
    // Taken out first in either case, so ignoring somebody twice leaves one entry: a, b becomes b,
    // a.
    const others = subscription.ignored?.filter((id) => id !== userId) ?? [];
    // Anything but 'false' ignores, also a missing value.
    subscription.ignored = query.get('ignore') === 'false' ? others : [...others, userId];
    news.subscription(subscription);
  });
}
