import { joinedRoom } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { endMembership, isLastOwner } from '../live/leaving';
import type { Services } from './services';

export function addLeavingRooms(services: Services) {
  const { calls } = services;
  for (const [family, type] of Object.entries({ channels: 'c', groups: 'p' })) {
    calls.rest(`POST ${family}.leave`, ({ workspace, user, body }) => {
      const { room, subscription } = joinedRoom(workspace, user, body.roomId);
      if (room.t !== type) throw new CallError('error-room-not-found', `This is not one of the ${family}`);
      if (isLastOwner(workspace, subscription)) {
        throw new CallError(
          'error-you-are-last-owner',
          'You are the last owner. Please set new owner before leaving the room.',
        );
      }
      endMembership(services, workspace, subscription, user);
    });

    calls.rest(`POST ${family}.kick`, ({ workspace, user, body }) => {
      const { room, subscription } = joinedRoom(workspace, user, body.roomId);
      if (room.t !== type) throw new CallError('error-room-not-found', `This is not one of the ${family}`);
      if (!workspace.permissions.allows('remove-user', user, subscription)) throw notAllowed();
      const removed = workspace.rooms.membership(room._id, String(body.userId));
      if (!removed) throw new CallError('error-user-not-in-room', 'User is not in this room');
      if (isLastOwner(workspace, removed)) {
        throw new CallError('error-you-are-last-owner', 'The last owner cannot be removed');
      }
      endMembership(services, workspace, removed, user);
    });
  }
}
