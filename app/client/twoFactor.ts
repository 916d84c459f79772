import { AppEventEmitter, type TwoFactorRequest } from '@/lib/appEvents';
import { Cancelled } from '@/lib/cancelled';

export type TwoFactorAnswer = { twoFactorCode: string; twoFactorMethod?: string };

let previous: Promise<unknown> = Promise.resolve();

type Question = Omit<TwoFactorRequest, 'submit' | 'cancel'>;

/**
 * Asks the user for a second factor, one question at a time. Rejects with `Cancelled` when the user gives up, or the question
 * has ended.
 */
export function twoFactor(question: Question): Promise<TwoFactorAnswer> {
  const { method, ended } = question;
  const ask = () =>
    new Promise<TwoFactorAnswer>((resolve, reject) => {
      const cancel = () => reject(new Cancelled());
      if (ended.aborted) return cancel();
      ended.addEventListener('abort', cancel);
      AppEventEmitter.emit('TWO_FACTOR', {
        ...question,
        submit: (code) => resolve({ twoFactorCode: code, twoFactorMethod: method }),
        cancel,
      });
    });
  const answer = previous.then(ask);
  previous = answer.catch(() => {});
  return answer;
}
