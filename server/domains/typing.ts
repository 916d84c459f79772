import { joinedRoom } from '../calls/access';
import { notAllowed } from '../calls/errors';
import type { Services } from './services';

/** Clients tell a room's other members that their user is typing, under the user's own name only. */
export function addTyping({ calls, streams }: Services) {
  calls.method('stream-notify-room', ({ workspace, user }, event, name, isTyping) => {
    const [rid, kind] = String(event).split('/');
    const { room } = joinedRoom(workspace, user, rid);
    if (kind !== 'typing' || (name !== user.username && name !== user.name)) throw notAllowed();
    streams.emit('stream-notify-room', `${room._id}/typing`, name, isTyping === true);
  });
}
