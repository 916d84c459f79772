import { Q } from '@nozbe/watermelondb';

import { DatabaseManager, type ServerRecord, useQuery } from '@/database';

/** The servers whose rooms are stored; undefined while they are being read. */
export const useSyncedServers = () =>
  useQuery(
    DatabaseManager.servers.get<ServerRecord>('servers').query(Q.where('rooms_updated_at', Q.notEq(null))),
  ).rows;
