import { Refusal } from '@/platform/refusal';

import { twoFactor, type TwoFactorAnswer } from './twoFactor';

type Demand = { method?: string; invalid: boolean };

/** What a refused call asks the user for, if that is why it was refused. Servers name it in different fields. */
export function findDemand(failure: unknown): Demand | undefined {
  if (!(failure instanceof Refusal)) return undefined;
  const { error, errorType, details } = failure.told;
  const { error: detail, method } = Object(details) as Record<string, unknown>;
  const kinds = [error, errorType, detail];
  const invalid = kinds.includes('totp-invalid');
  if (!invalid && !kinds.includes('totp-required')) return undefined;
  return { method: typeof method === 'string' ? method : undefined, invalid };
}

/** A header takes plain characters only. Any other makes a wrong code, which the server has to tell. */
export const secondFactorHeaders = (answer?: TwoFactorAnswer): Record<string, string> =>
  answer
    ? {
        'x-2fa-code': answer.twoFactorCode.replace(/[^\x20-\x7e]/g, '?'),
        ...(answer.twoFactorMethod && { 'x-2fa-method': answer.twoFactorMethod }),
      }
    : {};

/** The user's second factor on one server: the last answer goes with every call until it no longer holds. */
export class SecondFactor {
  latest?: TwoFactorAnswer;
  private asking?: { method?: string; answer: Promise<TwoFactorAnswer> };
  private readonly end = new AbortController();

  constructor(
    private readonly server: string,
    private readonly getAccount: () => string | undefined,
  ) {}

  /** Asks the user, whatever was answered before. */
  demand = (demand: Demand, ended = this.end.signal) =>
    twoFactor({ server: this.server, account: this.getAccount(), ended, ...demand });

  stopAsking = () => this.end.abort();

  /** Makes a call, and makes it again with the user's answer for as long as the server asks for one. */
  async run<Reply>(call: (answer?: TwoFactorAnswer) => Promise<Reply>): Promise<Reply> {
    let answer = this.latest;
    let isFromEarlier = answer !== undefined;
    for (;;) {
      try {
        return await call(answer);
      } catch (failure) {
        const demand = findDemand(failure);
        if (!demand) throw failure;
        const { latest } = this;
        if (latest && latest !== answer && latest.twoFactorMethod === demand.method) {
          // Given for another call in the meantime.
          answer = latest;
        } else if (demand.invalid && isFromEarlier) {
          // Codes expire. Without one the server asks anew, instead of blaming the user for the old one.
          if (latest === answer) this.latest = undefined;
          answer = undefined;
        } else {
          answer = await this.ask(demand);
        }
        isFromEarlier = false;
      }
    }
  }

  /** Calls refused at the same time share one question and its outcome. */
  private ask(demand: Demand): Promise<TwoFactorAnswer> {
    const { asking } = this;
    if (asking && asking.method === demand.method) return asking.answer;
    const answer = this.demand(demand).then((given) => (this.latest = given));
    const question = { method: demand.method, answer };
    const end = () => {
      if (this.asking === question) this.asking = undefined;
    };
    answer.then(end, end);
    this.asking = question;
    return answer;
  }
}
