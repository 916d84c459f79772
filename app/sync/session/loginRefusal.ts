import i18n from '@/i18n';
import { errorText } from '@/lib/errorText';
import { Refusal } from '@/platform/refusal';

import type { ServerContext } from '../context';

/** Chat servers answer in records. A page, which leaves an empty one, comes from somewhere on the way. */
const isUnauthorized = (error: unknown): error is Refusal =>
  error instanceof Refusal && error.status === 401 && Object.keys(Object(error.data)).length > 0;

/** Whether the server itself has ended a session. All else that keeps it from being resumed may pass. */
export const endsSession = isUnauthorized;

/** For what has failed without a reason. A server that can't be reached tells nothing. */
export const hasSessionEnded = ({ client }: ServerContext, userId: string): Promise<boolean> =>
  client.getUserPreferences(userId).then(() => false, endsSession);

/** Why a login failed. The server's own refusal says it in English words, and mostly no more than that it was wrong. */
export function loginFailureText(error: unknown): string | undefined {
  if (!isUnauthorized(error)) return errorText(error);
  const isInactive = /not activated/i.test(String(error.told.message));
  return i18n.t(isInactive ? 'error-user-is-not-activated' : 'Login_error');
}
