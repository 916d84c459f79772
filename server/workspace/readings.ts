import type { Subscription } from './types';

/** When members have looked into a room, which tells when each of them read a message. */
export class Readings {
  private bySubscription = new Map<string, Date[]>();

  /** To be told before the subscription itself moves on. */
  note({ _id, ls }: Subscription, at: Date) {
    const known = this.bySubscription.get(_id);
    if (known) known.push(at);
    else this.bySubscription.set(_id, [ls, at]);
  }

  firstSince({ _id, ls }: Subscription, moment: Date): Date | undefined {
    return (this.bySubscription.get(_id) ?? [ls]).find((at) => at >= moment);
  }
}
