import { readableRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import { post } from '../live/posting';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

export function addJoiningRooms(services: Services) {
  const { calls, news } = services;

  function join(workspace: Workspace, user: User, room: Room, code: unknown) {
    const { rooms, messages } = workspace;
    if (rooms.membership(room._id, user._id)) return;
    if (room.t === 'd') throw new CallError('error-not-allowed', 'Nobody joins direct messages');
    if (room.joinCodeRequired && !rooms.isJoinCode(room, code)) {
      throw new CallError('error-code-invalid', 'Invalid Room Password');
    }
    const now = new Date();
    const subscription = rooms.join(room, user, { ts: now });
    messages.markRead(subscription, now);
    news.subscription(subscription, 'inserted');
    post(services, workspace, room, user, { t: 'uj', msg: user.username });
  }

  calls.rest('POST channels.join', ({ workspace, user, body }) => {
    const room = readableRoom(workspace, user, body.roomId);
    if (room.t !== 'c') throw new CallError('error-room-not-found', 'This is not one of the channels');
    join(workspace, user, room, body.joinCode);
    return { channel: room };
  });

  calls.method('joinRoom', ({ workspace, user }, rid, code) => {
    join(workspace, user, readableRoom(workspace, user, rid), code);
    return true;
  });
}
