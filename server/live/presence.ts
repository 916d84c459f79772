import type { Sockets } from '../ddp/sockets';
import type { Status, User } from '../workspace/types';
import type { News } from './news';

/**
 * People are shown with the status they chose while a client of theirs is connected, as away when all of
 * those are in the background, else as offline.
 */
export function presence(sockets: Sockets, news: News) {
  return (user: User) => {
    const status = currentStatus(sockets, user);
    if (status === user.status) return;
    user.status = status;
    news.status(user);
  };
}

function currentStatus(sockets: Sockets, { _id, statusDefault }: User): Status {
  const sessions = sockets.of(_id);
  if (sessions.length === 0) return 'offline';
  return statusDefault === 'online' && sessions.every(({ isAway }) => isAway) ? 'away' : statusDefault;
}
