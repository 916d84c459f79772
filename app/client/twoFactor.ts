import { AppEventEmitter } from '@/lib/appEvents';
import { Cancelled } from '@/lib/cancelled';

export type TwoFactorAnswer = { twoFactorCode: string; twoFactorMethod?: string };

let previous: Promise<unknown> = Promise.resolve();

/** Asks the user for a second factor, one question at a time. Rejects with `Cancelled` when the user gives up. */
export function twoFactor({
  method,
  invalid,
}: {
  method?: string;
  invalid: boolean;
}): Promise<TwoFactorAnswer> {
  const ask = () =>
    new Promise<TwoFactorAnswer>((resolve, reject) => {
      AppEventEmitter.emit('TWO_FACTOR', {
        method,
        invalid,
        submit: (code) => resolve({ twoFactorCode: code, twoFactorMethod: method }),
        cancel: () => reject(new Cancelled()),
      });
    });
  const answer = previous.then(ask);
  previous = answer.catch(() => {});
  return answer;
}
