import type { SubscriptionRecord } from '@/database';
import { oneFor } from '@/lib/oneFor';

import type { ServerContext } from '../context';
import { timeOf, unlessToCome } from '../syncTime';
import { isBeingChanged } from './pendingFields';
import type { RoomPayload, SubscriptionPayload } from './types';

/** The latest change that this page was told of, by room. The server changes a member's part apart from what all share. */
const toldOf = oneFor((_: ServerContext) => ({
  own: new Map<string, number>(),
  shared: new Map<string, number>(),
}));

type News = { subscriptions: SubscriptionPayload[]; rooms: RoomPayload[] };

export function noteTimes(context: ServerContext, { subscriptions, rooms }: News) {
  const { own, shared } = toldOf(context);
  for (const each of subscriptions) own.set(each.rid, timeOf(each));
  for (const each of rooms) shared.set(each._id, timeOf(each));
}

/** For a room of which something was stored here that the server may not have: the next news of it count in any case. */
export function doubtStored(context: ServerContext, rid: string) {
  const { own, shared } = toldOf(context);
  own.set(rid, Infinity);
  shared.set(rid, Infinity);
}

/**
 * Without what another page has stored already, or has stored something newer than: a page out of sight may be far behind.
 * What this page alone was told counts in the order in which it came, since a server's clocks may differ or be put back.
 */
export function leaveOutdated(
  context: ServerContext,
  { subscriptions, rooms }: News,
  stored: Map<string, SubscriptionRecord>,
  isLive: boolean,
): News {
  const told = toldOf(context);
  const isNews = (rid: string, time: number, known: Date | null | undefined, before = 0) => {
    if (!time || !known || +known <= before || !unlessToCome(context, known)) return true;
    // Of several changes in one moment a page that ended may have stored the first: a load brings the last. And whoever
    // changes a field here has to learn what the server has there, in case its answer is lost.
    return isLive && !isBeingChanged(context.database, rid) ? time > +known : time >= +known;
  };
  return {
    subscriptions: subscriptions.filter((each) => {
      const room = stored.get(each.rid);
      // The user may have left it and come back.
      return (
        room?._id !== each._id || isNews(each.rid, timeOf(each), room.ownChangedAt, told.own.get(each.rid))
      );
    }),
    rooms: rooms.filter((each) =>
      isNews(each._id, timeOf(each), stored.get(each._id)?.sharedChangedAt, told.shared.get(each._id)),
    ),
  };
}
