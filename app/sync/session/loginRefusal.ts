import i18n from '@/i18n';
import { errorText } from '@/lib/errorText';
import { Refusal } from '@/platform/refusal';
import type { User } from '@/store/types';

import type { ServerContext } from '../context';

/** Chat servers answer in records. A page, which leaves an empty one, comes from somewhere on the way. */
export const isServersWord = (error: unknown): error is Refusal =>
  error instanceof Refusal && Object.keys(Object(error.data)).length > 0;

/** What anybody hears who isn't let in. A gateway on the way may say it, too: whether a session is over, it leaves open. */
export const isUnauthorized = (error: unknown): error is Refusal =>
  isServersWord(error) && error.status === 401;

/** Whether the account waits for somebody to approve it: no other way in would help. */
export const isInactive = (error: unknown) =>
  isUnauthorized(error) && /not activated/i.test(String(error.told.message));

/**
 * Whether a stored login is over, by the chat server's own words. A gateway on the way may refuse everybody for a moment, in
 * JSON too: that must take nobody's chats.
 */
export const endsLogin = (error: unknown) =>
  isInactive(error) ||
  (isUnauthorized(error) && /you've been logged out by the server/i.test(error.words ?? ''));

/** For what has failed without a reason. A server that can't be reached tells nothing, and only a login is told for sure. */
export async function hasSessionEnded(
  { client }: Pick<ServerContext, 'client'>,
  { id, token }: Partial<User>,
): Promise<boolean> {
  if (!id || !token) return false;
  const isRefused = await client.getUserPreferences(id).then(() => false, isUnauthorized);
  return isRefused && client.plainPost('login', { resume: token }).then(() => false, endsLogin);
}

/** Why a login failed. The server's own refusal says it in English words, and mostly no more than that it was wrong. */
export function loginFailureText(error: unknown): string | undefined {
  if (!isUnauthorized(error)) return errorText(error);
  return i18n.t(isInactive(error) ? 'error-user-is-not-activated' : 'Login_error');
}
