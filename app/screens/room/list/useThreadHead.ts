import { Q } from '@nozbe/watermelondb';

import { useQuery } from '@/database';
import type { ServerContext } from '@/sync/context';

type Place = { rid?: string; tmid?: string };

/** The message that a room's thread hangs on, from wherever it is stored. Changes in the named columns count too. */
export function useThreadHead(context: ServerContext | undefined, { rid, tmid }: Place, columns?: string[]) {
  const database = tmid ? context?.database : undefined;
  const isHead = Q.and(Q.where('id', tmid ?? ''), Q.where('rid', rid ?? ''));
  const { rows: messages } = useQuery(database?.get('messages').query(isHead), { columns });
  const { rows: threads } = useQuery(database?.get('threads').query(isHead), { columns });
  return messages?.[0] ?? threads?.[0];
}
