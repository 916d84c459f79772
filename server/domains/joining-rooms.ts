/*
 * Lets the caller into a room, either by a REST call for channels or by the joinRoom method. Both
 * find the room through readableRoom and then share join, which makes its checks and leaves the
 * rest to beginMembership.
 */
import { readableRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import { beginMembership } from '../live/joining';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

export function addJoiningRooms(services: Services) {
  const { calls } = services;

  function join(workspace: Workspace, user: User, room: Room, code: unknown) {
    const { rooms } = workspace;
    // Joining again succeeds without effect. As this comes first, a member is not asked for the
    // code.
    if (rooms.membership(room._id, user._id)) return;
    if (room.t === 'd' || room.t === 'l') {
      throw new CallError('error-not-allowed', 'Nobody joins such a conversation');
    }
    if (room.joinCodeRequired && !rooms.isJoinCode(room, code)) {
      throw new CallError('error-code-invalid', 'Invalid Room Password');
    }
    beginMembership(services, workspace, room, user);
  }

  calls.rest('POST channels.join', ({ workspace, user, body }) => {
    const room = readableRoom(workspace, user, body.roomId);
    // Stricter than join itself, which turns away only the types "d" and "l".
    if (room.t !== 'c') throw new CallError('error-room-not-found', 'This is not one of the channels');
    join(workspace, user, room, body.joinCode);
    return { channel: room };
  });

  calls.method('joinRoom', ({ workspace, user }, rid, code) => {
    join(workspace, user, readableRoom(workspace, user, rid), code);
    return true;
  });
}
