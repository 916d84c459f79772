/*
 * Registers a leave and a kick call for each open family, both wrapped in withCode and both ending
 * in endMembership. They differ in whose membership ends: the caller's own, or that of the user
 * whom the body names.
 */
import { joinedRoom, managedRoom, openFamilies, requireType } from '../calls/access';
import { CallError, lastOwner } from '../calls/errors';
import { withCode } from '../calls/second-factor';
import { endMembership, isLastOwner } from '../live/leaving';
import type { Services } from './services';

export function addLeavingRooms(services: Services) {
  const { calls } = services;
  for (const [family, type] of openFamilies) {
    calls.rest(
      `POST ${family}.leave`,
      withCode(({ workspace, user, body }) => {
        const { room, subscription } = joinedRoom(workspace, user, body.roomId);
        requireType(room, type);
        // Asked before anything changes, so a refusal leaves the membership as it was.
        if (isLastOwner(workspace, subscription)) throw lastOwner();
        endMembership(services, workspace, subscription, user);
      }),
    );

    calls.rest(
      `POST ${family}.kick`,
      withCode(({ workspace, user, body }) => {
        const room = managedRoom(workspace, user, body.roomId, 'remove-user');
        requireType(room, type);
        const removed = workspace.rooms.membership(room._id, String(body.userId));
        if (!removed) throw new CallError('error-user-not-in-room', 'User is not in this room');
        if (isLastOwner(workspace, removed)) throw lastOwner();
        // Here the subscription tells who goes and the last argument who sends them away.
        endMembership(services, workspace, removed, user);
      }),
    );
  }
}
