import { Cancelled } from '@/lib/cancelled';
import { oneFor } from '@/lib/oneFor';
import { isFailure } from '@/platform/failure';
import { Refusal, refusalId, refusalStatus } from '@/platform/refusal';

import { isCurrent, type ServerContext } from './context';

const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 60_000;

/** What methods of the server name an error of its own. */
const SERVER_ERROR = 500;

/** Whether a call may succeed later as it is: nobody answered, or the server was in trouble or had too much to do. */
export function mayPass(error: unknown): boolean {
  if (isFailure(error, 'Network_failed')) return true;
  if (!(error instanceof Refusal)) return false;
  const status = refusalStatus(error) ?? 0;
  return (
    status >= 500 ||
    status === 429 ||
    error.error === SERVER_ERROR ||
    /too-many-requests$/.test(refusalId(error) ?? '')
  );
}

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
  for (let pause = FIRST_PAUSE; ; pause = Math.min(2 * pause, LONGEST_PAUSE)) {
    try {
      return await ask();
    } catch (error) {
      if (!mayPass(error)) throw error;
    }
    await new Promise((resolve) => setTimeout(resolve, pause));
    if (!isCurrent(context) || latest.get(name) !== own) throw new Cancelled();
  }
}
