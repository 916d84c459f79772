import type { Account } from '@/client/operations/types';
import { store } from '@/store';
import { setUser } from '@/store/actions/login';

import { isCurrent, type ServerContext } from '../context';

/** Presence comes by a way of its own. */
const FIELDS = ['username', 'name', 'customFields', 'avatarETag', 'roles', 'statusLivechat'] as const;

/** Asks what the server has of the user: another device may have changed it while nobody told this one. */
export async function askOwnRecord(context: ServerContext): Promise<Account> {
  const before = store.getState().login.user;
  const { user } = await context.client.getUserInfo(before.id ?? '');
  if (!isCurrent(context)) return user;
  const present = store.getState().login.user;
  const news = FIELDS.filter(
    (field) =>
      user[field] !== undefined &&
      // What was told meanwhile is newer than the answer.
      present[field] === before[field] &&
      JSON.stringify(user[field]) !== JSON.stringify(present[field]),
  );
  if (news.length) store.dispatch(setUser(Object.fromEntries(news.map((field) => [field, user[field]]))));
  return user;
}
