import type { ServerContext } from '../context';
import { fetchSingleMessage, getMessageById } from '../messages';

/**
 * Whether a message of a room says that a call was begun there. A notification can claim anything, and in a room that
 * isn't open on this device the message is not stored yet.
 */
export async function isAnnounced(
  context: ServerContext,
  rid: string,
  messageId: string | undefined,
): Promise<boolean> {
  if (!messageId) return false;
  const stored = await getMessageById(context, messageId);
  const message = stored
    ? { t: stored.t, rid: stored.subscription.id }
    : await fetchSingleMessage(context, messageId).catch(() => undefined);
  return message?.t === 'jitsi_call_started' && message.rid === rid;
}
