import { Q } from '@nozbe/watermelondb';

import { sanitizeLikeString, useQuery } from '@/database';
import { getContext } from '@/sync/context';

const MOST = 20;

/** The open rooms that changed last, of all or of those that a search finds. */
export function useRoomsToShareTo(search: string | undefined) {
  const text = search?.trim();
  const pattern = text && Q.like(`%${sanitizeLikeString(text)}%`);
  const rooms = getContext()
    ?.database.get('subscriptions')
    .query(
      Q.where('archived', false),
      Q.where('open', true),
      ...(pattern ? [Q.or(Q.where('name', pattern), Q.where('fname', pattern))] : []),
      Q.sortBy('room_updated_at', Q.desc),
      Q.take(MOST),
    );
  return useQuery(rooms, { subject: 'share' });
}
