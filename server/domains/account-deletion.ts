/*
 * Lets a user delete the own account over REST. Each of the user's rooms is either removed or left
 * behind, with a new owner where one is needed; then the sessions end, the user record goes, and
 * everybody is told.
 */
import { CallError } from '../calls/errors';
import { requireCode } from '../calls/second-factor';
import { endMembership, isLastOwner, removeRoom } from '../live/leaving';
import { endSessions } from '../live/sessions';
import type { Subscription } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

/**
 * Direct messages go with the account. What was written in shared rooms stays, and a room that loses its last
 * owner gets another one.
 */
export function addAccountDeletion(services: Services) {
  services.calls.rest('POST users.deleteOwnAccount', ({ workspace, user, secondFactor, body }) => {
    // Checked before the code, so a request without this consent fails first and changes nothing.
    if (body.confirmRelinquish !== true) {
      throw new CallError('user-last-owner', 'Rooms owned by this account have to be given up first');
    }
    requireCode(user, secondFactor);
    const { rooms, users } = workspace;
    for (const subscription of rooms.subscriptionsOf(user._id)) {
      const room = rooms.get(subscription.rid);
      if (!room) continue;
      // A direct room of two goes, one of three stays for the others.
      if (room.usersCount === 1 || (room.t === 'd' && room.usersCount === 2)) {
        removeRoom(services, workspace, room);
      } else {
        // Has to come before the membership ends, while the leaving owner's subscription can still
        // be told from the others.
        if (isLastOwner(workspace, subscription)) handOver(services, workspace, subscription);
        endMembership(services, workspace, subscription, user);
      }
    }
    endSessions(services, workspace, user);
    users.remove(user);
    services.news.toEveryone('Users:Deleted', { userId: user._id });
  });
}

function handOver({ news }: Services, { rooms }: Workspace, owner: Subscription) {
  // The first other member found, whatever roles that member has.
  const heir = rooms.subscriptionsIn(owner.rid).find(({ _id }) => _id !== owner._id);
  if (!heir) return;
  heir.roles = [...heir.roles, 'owner'];
  news.subscription(heir);
}
