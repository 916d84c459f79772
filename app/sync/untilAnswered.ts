import { askAgain, mayPass } from '@/lib/askAgain';
import { oneFor } from '@/lib/oneFor';

import { isCurrent, type ServerContext } from './context';
import { isUnauthorized } from './session/loginRefusal';

export { mayPass } from '@/lib/askAgain';

/** A gateway on the way may refuse everybody for some minutes. */
const MOST_UNAUTHORIZED = 10;

const latestOf = oneFor((_: ServerContext) => new Map<string, object>());

/**
 * Asks the server, and asks again with growing pauses for as long as the answer only fails to come. A lasting refusal ends
 * that, and so does a newer question of the same name or another server. Not for what changes something there: that could
 * happen twice.
 */
export async function untilAnswered<Answer>(
  context: ServerContext,
  name: string,
  ask: () => Promise<Answer>,
): Promise<Answer> {
  const latest = latestOf(context);
  const own = {};
  latest.set(name, own);
  let unauthorized = 0;
  const isPassing = (error: unknown) =>
    mayPass(error) || (isUnauthorized(error) && ++unauthorized < MOST_UNAUTHORIZED);
  return askAgain(ask, () => isCurrent(context) && latest.get(name) === own, isPassing);
}
