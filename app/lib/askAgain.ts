import { isFailure } from '@/platform/failure';
import { Refusal, refusalId, refusalStatus } from '@/platform/refusal';

import { Cancelled } from './cancelled';
import { pause } from './pause';

const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 60_000;

/** From the first failure on, each pause is longer than the one before. */
export const pauseAfter = (failures: number) => Math.min(FIRST_PAUSE * 2 ** (failures - 1), LONGEST_PAUSE);

/** Whether a server has left a call undone because there were too many. */
export const isOneTooMany = (error: unknown): boolean =>
  error instanceof Refusal && (error.kind === 429 || /too-many-requests$/.test(refusalId(error) ?? ''));

/** Whether a call may succeed later as it is: nobody answered, or the server was in trouble or had too much to do. */
export const mayPass = (error: unknown): boolean =>
  isFailure(error, 'Network_failed') ||
  isOneTooMany(error) ||
  (error instanceof Refusal && error.kind >= 500);

/**
 * Whether a server has refused a REST call for good. Not so a 401: a gateway may say it for a moment, and a session that is over
 * ends the work for it as well.
 */
export const isFinal = (error: unknown): boolean => {
  const status = refusalStatus(error) ?? 500;
  return status < 500 && status !== 401 && !isOneTooMany(error);
};

/** Asks, and asks again for as long as the answer only fails to come and somebody still wants it. */
export async function askAgain<Answer>(
  ask: () => Promise<Answer>,
  isWanted: () => boolean,
  isPassing: (error: unknown) => boolean = mayPass,
  longestPause = LONGEST_PAUSE,
): Promise<Answer> {
  for (let failures = 1; ; failures++) {
    try {
      return await ask();
    } catch (error) {
      if (!isPassing(error)) throw error;
    }
    await pause(Math.min(pauseAfter(failures), longestPause));
    if (!isWanted()) throw new Cancelled();
  }
}
