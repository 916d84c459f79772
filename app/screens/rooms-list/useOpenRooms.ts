import { Q } from '@nozbe/watermelondb';
import { useEffect, useState } from 'react';

import { getDatabase, SubscriptionRecord, useQuery } from '@/database';

/** Where a room stands and what it adds to the counts. All else its row watches by itself. */
const PLACING_COLUMNS = ['t', 'f', 'prid', 'team_main', 'uids', 'unread'];

/** Enough for the first screen of a tab: thousands take long to read, and nobody sees them all at once. */
const FIRST_ROOMS = 60;
/** Until then the first rows read what they show beside the room. */
const REST_AFTER = 100;

type OpenRooms = {
  rooms?: SubscriptionRecord[];
  /** Further rooms are still to be read. */
  isPartial: boolean;
  error?: Error;
};

/** The user's rooms on a server, favourites first, then the latest: at any time, and the first of them at once. */
export function useOpenRooms(server: string): OpenRooms {
  const [start, setStart] = useState<{ server: string; rooms: SubscriptionRecord[] }>();
  const first = start?.server === server ? start.rooms : undefined;

  const { rows: rooms, error } = useQuery(
    getDatabase(server)
      .get('subscriptions')
      .query(
        Q.where('archived', false),
        Q.where('open', true),
        Q.sortBy('f', Q.desc),
        Q.sortBy('room_updated_at', Q.desc),
        ...(first ? [] : [Q.take(FIRST_ROOMS)]),
      ),
    { columns: PLACING_COLUMNS, isLong: !!first },
  );

  const isFull = !first && rooms?.length === FIRST_ROOMS;
  useEffect(() => {
    if (!isFull) return;
    const timer = setTimeout(() => setStart({ server, rooms }), REST_AFTER);
    return () => clearTimeout(timer);
  }, [isFull, server, rooms]);

  return { rooms, isPartial: isFull || (!!first && rooms === first), error };
}
