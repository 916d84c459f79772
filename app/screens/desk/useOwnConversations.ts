import { Q } from '@nozbe/watermelondb';

import { getDatabase, SubscriptionRecord, useQuery } from '@/database';
import { useAppSelector } from '@/store';

/** The visitors' conversations that the agent has taken, the liveliest first. */
export function useOwnConversations(): SubscriptionRecord[] {
  const server = useAppSelector((state) => state.server.server);
  const { rows } = useQuery(
    getDatabase(server)
      .get('subscriptions')
      .query(Q.where('t', 'l'), Q.where('open', true), Q.sortBy('room_updated_at', Q.desc)),
    { columns: ['unread'] },
  );
  return rows ?? [];
}
