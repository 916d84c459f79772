import { type Model, Q } from '@nozbe/watermelondb';

import { type MessageRecord, type ThreadRecord, useQuery } from '@/database';
import type { ServerContext } from '@/sync/context';

/** The message that a thread hangs on, from wherever it is stored. Changes in the named columns count too. */
export function useThreadHead(context: ServerContext | undefined, tmid?: string, columns?: string[]) {
  const find = <R extends Model>(table: string) =>
    tmid ? context?.database.get<R>(table).query(Q.where('id', tmid)) : null;
  const { rows: messages } = useQuery(find<MessageRecord>('messages'), { columns });
  const { rows: threads } = useQuery(find<ThreadRecord>('threads'), { columns });
  return messages?.[0] ?? threads?.[0];
}
