import type { Status, User } from '../workspace/types';
import type { Services } from './services';

const CODES: Record<Status, number> = { offline: 0, online: 1, away: 2, busy: 3 };

/** People are shown with the status they chose while a client of theirs is connected, else as offline. */
export function presence({ sockets, streams }: Services) {
  return (user: User) => {
    const status = sockets.isConnected(user._id) ? user.statusDefault : 'offline';
    if (status === user.status) return;
    user.status = status;
    const { _id, username, statusText } = user;
    streams.emit('stream-notify-logged', 'user-status', [_id, username, CODES[status], statusText]);
  };
}
