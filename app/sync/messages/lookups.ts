import type { ServerMessage } from '@/client/operations/types';
import { assignFields, prepareCreate, saveBatch, type ThreadRecord } from '@/database';
import i18n from '@/i18n';
import { mayPass } from '@/lib/askAgain';
import { isUnreadable } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { makeThreadName } from '@/lib/rooms';
import { refusalStatus } from '@/platform/refusal';

import { awaitLogin } from '../awaitLogin';
import { isCurrent, type ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { lookUp } from '../lookUp';
import { getSubscriptionByRoomId } from '../rooms/lookups';
import { unlessToCome } from '../syncTime';
import { buildMessage } from './buildMessage';
import { getNews } from './MessageNews';
import { inStepUntil } from './roomKnowledge';

export const getMessageById = lookUp((database, id) => database.find('messages', id));
export const getThreadMessageById = lookUp((database, id) => database.find('thread_messages', id));
export const getThreadById = lookUp((database, id) => database.find('threads', id));

/** The user's record of a room, and from when on changes of its messages are still to be asked for. */
export async function findSyncState(context: ServerContext, rid: string) {
  const room = await getSubscriptionByRoomId(context, rid);
  const syncedAt = unlessToCome(context, inStepUntil(room, getNews(context).syncedAt.get(rid)));
  return { room, syncedAt };
}

/** A message as the server has it. An opened notification asks for one when the app has just been started. */
export async function fetchSingleMessage(context: ServerContext, id: string): Promise<ServerMessage> {
  await awaitLogin(context);
  return (await context.client.getSingleMessage(id)).message;
}

/** Whether the server has refused a single message, as it does where there is none. */
export const isMissing = (error: unknown) =>
  [400, 404].includes(refusalStatus(error) ?? 0) && !mayPass(error);

/** Of the message that a thread hangs on, what tells its title. */
export type Head = Pick<ThreadRecord, 'msg' | 't' | 'e2e' | 'attachments' | 'blocks'>;

/** What a reply keeps instead once its thread's first message is gone: no thread is called nothing. */
export const TITLE_OF_REMOVED = '';

/** A server may keep the place of what was deleted, and make a notice of it. */
export const isRemoved = ({ t }: { t?: unknown }) => t === 'rm';

/** The title that replies keep. Nothing while it can't be read, since it may be later. */
export function titleToKeep(head: Head): string | undefined {
  if (isRemoved(head)) return TITLE_OF_REMOVED;
  return isUnreadable(head) ? undefined : makeThreadName(head) || undefined;
}

/** What a thread is called, as far as the user can read it. */
export function threadTitle(head: Head) {
  if (isRemoved(head)) return i18n.t('Message_removed');
  return isUnreadable(head) ? i18n.t('Encrypted_message') : makeThreadName(head);
}

/** The title of a thread by its first message, also when that was deleted a moment ago. */
export function findThreadTitle(context: ServerContext, tmid: string, head: Head | undefined) {
  if (head) return threadTitle(head);
  return getNews(context).isDeleted(tmid) ? i18n.t('Message_removed') : undefined;
}

/** What a reply tells of its thread's title, if it does. */
export const toldTitle = ({ tmsg }: { tmsg?: string | null }) =>
  tmsg === TITLE_OF_REMOVED ? i18n.t('Message_removed') : (tmsg ?? undefined);

/** Nothing when the server has no such message any more. */
async function fetchUnlessGone(context: ServerContext, id: string) {
  if (getNews(context).isDeleted(id)) return undefined;
  return fetchSingleMessage(context, id).catch((error) => {
    if (isMissing(error)) return undefined;
    throw error;
  });
}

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
    const stored = (await getThreadById(context, tmid)) ?? (await getMessageById(context, tmid));
    const answer = stored ? undefined : await fetchUnlessGone(context, tmid);
    if (!stored && !answer) {
      const keepTitle = () => [reply?.prepareUpdate((row) => void (row.tmsg = TITLE_OF_REMOVED))];
      if (isCurrent(context)) await saveBatch(database, keepTitle);
      return i18n.t('Message_removed');
    }
    const [fetched] = answer ? await getEncryption(context).decryptMessages([buildMessage(answer)]) : [];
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
      !isUnreadable(head) &&
        reply?.prepareUpdate((row) => void (row.tmsg = (isOwn ? titleToKeep(head) : title) ?? null)),
    ]);
  } catch (error) {
    logError(error);
  }
  return title;
}
