import { AppEventEmitter } from '@/lib/appEvents';
import { Cancelled } from '@/lib/cancelled';

export type TwoFactorAnswer = { twoFactorCode: string; twoFactorMethod?: string };

let previous: Promise<unknown> = Promise.resolve();

type Question = {
  server: string;
  method?: string;
  invalid: boolean;
  /** Nobody is to be asked for that server any more. */
  ended: AbortSignal;
};

/**
 * Asks the user for a second factor, one question at a time. Rejects with `Cancelled` when the user gives up, or the question
 * has ended.
 */
export function twoFactor({ server, method, invalid, ended }: Question): Promise<TwoFactorAnswer> {
  const ask = () =>
    new Promise<TwoFactorAnswer>((resolve, reject) => {
      const cancel = () => reject(new Cancelled());
      if (ended.aborted) return cancel();
      ended.addEventListener('abort', cancel);
      AppEventEmitter.emit('TWO_FACTOR', {
        server,
        method,
        invalid,
        submit: (code) => resolve({ twoFactorCode: code, twoFactorMethod: method }),
        cancel,
      });
    });
  const answer = previous.then(ask);
  previous = answer.catch(() => {});
  return answer;
}
