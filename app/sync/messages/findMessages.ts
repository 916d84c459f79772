import { Q } from '@nozbe/watermelondb';

import { holdsText, type MessageRecord, prepareCreate, type ThreadMessageRecord } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';

import type { ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { isEncryptedNow } from '../rooms/heardNow';
import { isMessage } from './buildMessage';
import { fillMessage } from './fillMessage';
import { build } from './storeMessages';
import type { MessagePayload } from './types';

type Found = MessageRecord | ThreadMessageRecord;

/** Messages of the server's as records, for lists that show them out of their place. They are not stored. */
export async function toRecords(
  context: ServerContext,
  messages: MessagePayload[],
): Promise<MessageRecord[]> {
  const readable = build(await getEncryption(context).decryptMessages(messages.filter(isMessage)));
  const table = context.database.get('messages');
  return readable.map((message) => prepareCreate(table, message._id, (row) => fillMessage(row, message)));
}

/** What people wrote in a room that holds the text, the newest first. */
export async function findMessages(context: ServerContext, rid: string, text: string): Promise<Found[]> {
  // The server can't read it, and is not to learn what is looked for in it.
  if (await isEncryptedNow(context, rid)) return findStored(context, rid, text);
  return toRecords(context, (await context.client.searchMessages(rid, text)).messages);
}

async function findStored({ database }: ServerContext, rid: string, text: string) {
  const find = (table: 'messages' | 'thread_messages', roomColumn: string) =>
    database
      .get(table)
      .query(
        Q.where(roomColumn, rid),
        holdsText(['msg'], text),
        Q.where('status', MessageStatus.SENT),
        Q.or(Q.where('t', null), Q.and(Q.where('t', 'e2e'), Q.where('e2e', 'done'))),
      )
      .fetch();
  const messages = await find('messages', 'rid');
  const replies = await find('thread_messages', 'subscription_id');
  const ids = new Set(messages.map(({ id }) => id));
  return [...messages, ...replies.filter(({ id }) => !ids.has(id))].sort((a, b) => +b.ts - +a.ts);
}
