/*
 * Deletes, archives and reopens rooms, each call wrapped in the check for a second factor. There
 * is one delete for rooms of any kind, and a set of three calls for each open family, which also
 * insist on the family's type. Deleting removes the room; archiving changes a field and every
 * member's subscription.
 */
import { isAllowed, managedRoom, openFamilies, readableRoom, requireType } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { withCode } from '../calls/second-factor';
import { removeRoom } from '../live/leaving';
import { changeRoom } from '../live/room-changes';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

/** The end of rooms: for good, or as an archive that can still be read. */
export function addClosingRooms(services: Services) {
  const { calls, news } = services;

  // All checks come before the removal, so a refused call leaves the room as it was.
  const erase = (workspace: Workspace, user: User, rid: unknown, type?: string) => {
    const room = readableRoom(workspace, user, rid);
    if (type) requireType(room, type);
    requireDeletable(workspace, user, room);
    // Refused whatever permissions the user has.
    if (room.teamMain) {
      throw new CallError('error-cannot-delete-team-channel', 'Cannot delete a team channel');
    }
    removeRoom(services, workspace, room);
  };

  calls.rest(
    'POST rooms.delete',
    withCode(({ workspace, user, body }) => erase(workspace, user, body.roomId)),
  );

  for (const [family, type] of openFamilies) {
    calls.rest(
      `POST ${family}.delete`,
      withCode(({ workspace, user, body }) => erase(workspace, user, body.roomId, type)),
    );

    for (const [call, archived] of [
      ['archive', true],
      ['unarchive', false],
    ] as const) {
      calls.rest(
        `POST ${family}.${call}`,
        withCode(({ workspace, user, body }) => {
          // The permission follows the call: 'archive-room' or 'unarchive-room'.
          const room = managedRoom(workspace, user, body.roomId, `${call}-room`);
          requireType(room, type);
          // The field may be unset, which counts as not archived: reopening such a room fails with
          // 'error-room-not-archived'.
          if (Boolean(room.archived) === archived) {
            throw new CallError(`error-room-${archived ? '' : 'not-'}archived`, `Nothing to ${call}`);
          }
          changeRoom(services, workspace, room, { archived });
          for (const subscription of workspace.rooms.subscriptionsIn(room._id)) {
            // Archiving closes the room for every member, and reopening opens it for all, also for
            // those who had closed it before. Either way the alert is cleared.
            Object.assign(subscription, { open: !archived, alert: false });
            news.subscription(subscription);
          }
        }),
      );
    }
  }
}

/**
 * Direct rooms are refused before any permission is asked. For the others, its name is built from
 * the room's type.
 */
export function requireDeletable(workspace: Workspace, user: User, room: Room) {
  const isDeletable = room.t !== 'd' && isAllowed(workspace, user, room, `delete-${room.t}`);
  if (!isDeletable) throw notAllowed();
}
