import { getContext, isCurrent } from '@/sync/context';
import { findStoredConversation } from '@/sync/rooms/findConversation';

/**
 * Opens a conversation with the person who invited the user, unless the user has put it away. The new room comes with the
 * server's news.
 */
export async function getParent() {
  const context = getContext();
  if (!context) return;
  const { client } = context;
  const userId = await client.getInviterId();
  if (!userId || !isCurrent(context) || (await findStoredConversation(context, { _id: userId }))) return;
  const { user } = await client.getUserInfo(userId);
  if (isCurrent(context) && user.username) await client.createDirectMessage(user.username);
}
