import { Q } from '@nozbe/watermelondb';

import { DatabaseManager, useQuery } from '@/database';

/** The servers whose rooms are stored; undefined while they are being read. */
export const useSyncedServers = () =>
  useQuery(DatabaseManager.servers.get('servers').query(Q.where('rooms_updated_at', Q.notEq(null)))).rows;
