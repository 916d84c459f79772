import { askAgain } from '@/lib/askAgain';
import { Cancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { isUnanswered, Unanswered } from '@/platform/failure';

import { isCurrent, type ServerContext } from '../context';
import { findSent } from './findArrived';
import { loginHeaders, type NewFileMessage, startTransfer, type Transfer } from './transfer';
import { serverTime } from './uploadRows';

/** A line that breaks each time may do so because of the file. */
const ATTEMPTS = 3;

/**
 * Uploads a file that has no row to be sent again from. Where the line breaks it waits for that, and sends the file again
 * unless it has arrived without an answer.
 */
export function uploadThrough(
  context: ServerContext,
  message: NewFileMessage,
  onProgress: (percent: number) => void,
): { done: Promise<void>; cancel(): void } {
  const headers = loginHeaders(context);
  const begunAt = serverTime(context);
  let transfer: Transfer | undefined;
  let isCancelled = false;
  const isWanted = () => !isCancelled && isCurrent(context);

  async function run() {
    for (let attempt = 1; ; attempt++) {
      if (!isWanted()) throw new Cancelled();
      try {
        transfer = startTransfer(context, message, headers, onProgress);
        await transfer.done;
        return;
      } catch (error) {
        if (!isWanted() || !(error instanceof Unanswered)) throw error;
        logError(error);
        const sent = await askAgain(() => findSent(context, { ...message, begunAt }), isWanted, isUnanswered);
        if (sent.length > 0) return;
        if (attempt === ATTEMPTS) throw error;
      }
    }
  }

  return {
    done: run(),
    cancel() {
      isCancelled = true;
      transfer?.cancel();
    },
  };
}
