import { Q } from '@nozbe/watermelondb';

import { findRecords } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';

import type { ServerContext } from '../context';
import type { MessagePayload } from './types';

/**
 * The server says nothing of a thread whose last reply has gone. Has each message among these whose thread is stored say that
 * it is empty, or how many own replies still wait to be sent there: they are found by it. Answers the ids of such messages.
 */
export async function endThreads(
  { database }: ServerContext,
  messages: MessagePayload[],
): Promise<Set<string>> {
  const single = messages.filter(({ tcount }) => !tcount);
  const threads = await findRecords(
    database.get('threads'),
    single.map(({ _id }) => _id),
  );
  const ids = new Set(threads.keys());
  if (!ids.size) return ids;
  const waiting = await database
    .get('thread_messages')
    .query(
      Q.where('rid', Q.oneOf([...ids])),
      Q.where('status', Q.oneOf([MessageStatus.TEMP, MessageStatus.ERROR])),
      Q.sortBy('ts'),
    )
    .fetch();
  for (const message of single.filter(({ _id }) => ids.has(_id))) {
    const own = waiting.filter(({ rid }) => rid === message._id);
    message.tcount = own.length;
    // As old as the first of them, since it counts them.
    if (own.length) Object.assign(message, { tlm: own.at(-1)!.ts, _updatedAt: own[0]!._updatedAt });
  }
  return ids;
}
