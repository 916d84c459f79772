import { Q } from '@nozbe/watermelondb';

import { useQuery } from '@/database';
import type { ServerContext } from '@/sync/context';

/** The message that a thread hangs on, from wherever it is stored. Changes in the named columns count too. */
export function useThreadHead(context: ServerContext | undefined, tmid?: string, columns?: string[]) {
  const database = tmid ? context?.database : undefined;
  const isHead = Q.where('id', tmid ?? '');
  const { rows: messages } = useQuery(database?.get('messages').query(isHead), { columns });
  const { rows: threads } = useQuery(database?.get('threads').query(isHead), { columns });
  return messages?.[0] ?? threads?.[0];
}
