import type { ServerMessage } from '@/client/operations/types';
import { assignFields, prepareCreate, saveBatch, type ThreadRecord } from '@/database';
import i18n from '@/i18n';
import { isUnreadable } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { makeThreadName } from '@/lib/rooms';

import { awaitLogin } from '../awaitLogin';
import { isCurrent, type ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { lookUp } from '../lookUp';
import { getSubscriptionByRoomId } from '../rooms/lookups';
import { unlessToCome } from '../syncTime';
import { buildMessage } from './buildMessage';
import { getNews } from './MessageNews';
import { inStepUntil } from './roomKnowledge';

export const getMessageById = lookUp((database) => database.get('messages'));
export const getThreadMessageById = lookUp((database) => database.get('thread_messages'));
export const getThreadById = lookUp((database) => database.get('threads'));

/** The user's record of a room, and from when on changes of its messages are still to be asked for. */
export async function findSyncState(context: ServerContext, rid: string) {
  const room = await getSubscriptionByRoomId(context, rid);
  const syncedAt = unlessToCome(context, inStepUntil(room, getNews(context).syncedAt.get(rid)));
  return { room, syncedAt };
}

/** A message as the server has it. An opened notification asks for one when the app has just been started. */
export async function fetchSingleMessage({ client }: ServerContext, id: string): Promise<ServerMessage> {
  await awaitLogin();
  return (await client.getSingleMessage(id)).message;
}

/** Of the message that a thread hangs on, what tells its title. */
export type Head = Pick<ThreadRecord, 'msg' | 't' | 'e2e' | 'attachments'>;

/** What a thread is called, as far as the user can read it. */
export const threadTitle = (head: Head) =>
  isUnreadable(head) ? i18n.t('Encrypted_message') : makeThreadName(head);

/**
 * The title of a thread, for a reply that doesn't tell it. The reply keeps it from then on, and what had to be fetched is
 * stored.
 */
export async function getThreadName(
  context: ServerContext,
  rid: string,
  tmid: string,
  replyId: string,
): Promise<string | undefined> {
  const { database } = context;
  let title: string | undefined;
  try {
    const reply = await getMessageById(context, replyId);
    const stored = await getThreadById(context, tmid);
    const [fetched] = stored
      ? []
      : await getEncryption(context).decryptMessages([buildMessage(await fetchSingleMessage(context, tmid))]);
    const head = stored ?? (fetched as unknown as Head);
    // A server may not look whether a reply names a thread of its own room.
    const isOwn = (stored?.subscription.id ?? fetched?.rid) === rid;
    title = isOwn ? threadTitle(head) : i18n.t('Thread');
    if (!isCurrent(context)) return title;
    await saveBatch(database, () => [
      fetched &&
        isOwn &&
        prepareCreate(database.get('threads'), tmid, (row) => {
          assignFields(row, fetched);
          row.subscription.id = rid;
        }),
      // The text may become readable later.
      !isUnreadable(head) && reply?.prepareUpdate((row) => void (row.tmsg = title ?? null)),
    ]);
  } catch (error) {
    logError(error);
  }
  return title;
}
