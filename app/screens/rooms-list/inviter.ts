import { getContext, isCurrent } from '@/sync/context';

/** Opens a conversation with the person who invited the user. The new room comes with the server's news. */
export async function getParent() {
  const context = getContext();
  if (!context) return;
  const { client } = context;
  const userId = await client.getInviterId();
  if (!userId || !isCurrent(context)) return;
  const { user } = await client.getUserInfo(userId);
  if (isCurrent(context) && user.username) await client.createDirectMessage(user.username);
}
