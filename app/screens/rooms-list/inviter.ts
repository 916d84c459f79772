import { BASE_API_URL, WEB_BASE_DOMAIN } from '@/platform/buildSettings';
import { store } from '@/store';
import { getContext, isCurrent } from '@/sync/context';

type Answer = { code?: number; data?: { parentUser?: { uid?: string } | null } | null } | null;

/** Opens a conversation with the person who invited the user. The new room comes with the server's news. */
export async function getParent() {
  const context = getContext();
  const { token } = store.getState().login.user;
  // The operator's member service knows the members of the operator's own server, and may see their tokens only.
  if (context?.server !== BASE_API_URL || !token) return;
  const { client } = context;
  const reply = await client.fetch(`${WEB_BASE_DOMAIN}app_v1/member/my_parent`, {
    headers: { token, timestamp: String(Date.now()) },
  });
  const { code, data }: NonNullable<Answer> = (await reply.json()) ?? {};
  const userId = code === 200 && data?.parentUser?.uid;
  if (!userId || !isCurrent(context)) return;
  const { user } = await client.getUserInfo(userId);
  if (isCurrent(context)) await client.createDirectMessage(user.username);
}
