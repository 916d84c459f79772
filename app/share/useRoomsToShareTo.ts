import { Q } from '@nozbe/watermelondb';

import { holdsText, useQuery } from '@/database';
import { getContext } from '@/sync/context';

const MOST = 20;

/** The open rooms that changed last, of all or of those that a search finds. */
export function useRoomsToShareTo(search: string | undefined) {
  const text = search?.trim();
  const rooms = getContext()
    ?.database.get('subscriptions')
    .query(
      Q.where('archived', false),
      Q.where('open', true),
      ...(text ? [holdsText(['name', 'fname'], text)] : []),
      Q.sortBy('room_updated_at', Q.desc),
      Q.take(MOST),
    );
  return useQuery(rooms, { subject: 'share' });
}
