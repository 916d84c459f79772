import { updatedSince } from '../calls/params';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

/** What a client loads after signing in: everything, or what has changed since it last asked. */
export function addRoomSync({ calls }: Services) {
  /** Whoever asks since a time before the workspace was loaded gets all of it. */
  const lastVisit = ({ loadedAt }: Workspace, query: URLSearchParams) => {
    const since = updatedSince(query);
    return since && { since, isEarlier: since < loadedAt };
  };

  calls.rest('GET subscriptions.get', ({ workspace, user, query }) => {
    const { rooms } = workspace;
    const { subscriptions } = rooms.removedFor(user._id);
    return changes(rooms.subscriptionsOf(user._id), subscriptions, lastVisit(workspace, query));
  });

  calls.rest('GET rooms.get', ({ workspace, user, query }) => {
    const { rooms } = workspace;
    const joined = rooms.subscriptionsOf(user._id).flatMap(({ rid }) => rooms.get(rid) ?? []);
    return changes(joined, rooms.removedFor(user._id).rooms, lastVisit(workspace, query));
  });
}

function changes<T extends { _updatedAt: Date }, R extends { _deletedAt: Date }>(
  present: T[],
  removed: R[],
  visit?: { since: Date; isEarlier: boolean },
): { update: T[]; remove: R[] } {
  if (!visit) return { update: present, remove: [] };
  const { since, isEarlier } = visit;
  return {
    update: present.filter(({ _updatedAt }) => isEarlier || _updatedAt > since),
    remove: removed.filter(({ _deletedAt }) => _deletedAt > since),
  };
}
