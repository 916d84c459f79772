import { Q } from '@nozbe/watermelondb';

import { type MessageRecord, type ThreadRecord, useQuery } from '@/database';
import type { ServerContext } from '@/sync/context';

/** The message that a thread hangs on, from wherever it is stored. */
export function useThreadHead({ database }: ServerContext, tmid?: string) {
  const isHead = Q.where('id', tmid ?? '');
  const { rows: messages } = useQuery(!tmid ? null : database.get<MessageRecord>('messages').query(isHead));
  const { rows: threads } = useQuery(!tmid ? null : database.get<ThreadRecord>('threads').query(isHead));
  return messages?.[0] ?? threads?.[0];
}
