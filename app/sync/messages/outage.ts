import { AppEventEmitter } from '@/lib/appEvents';
import { isOneTooMany } from '@/lib/askAgain';
import { Cancelled } from '@/lib/cancelled';
import { oneFor } from '@/lib/oneFor';
import { isUnanswered } from '@/platform/failure';
import { store } from '@/store';

import type { ServerContext } from '../context';

/** For which texts wait for an answer, all together. After that nobody believes in them any more. */
const PATIENCE = 60_000;
/** The same where the server answers, but only that there were too many. It mostly counts them by the minute. */
const PATIENCE_WITH_LIMIT = 180_000;
const TICK = 1000;

const isInFront = () => store.getState().app.foreground;

/** Shared by those that may be given up together. */
type Chance = { isOver: boolean };

/** A time in which a server takes no text. */
class Outage {
  chance: Chance = { isOver: false };
  private patience = 0;
  private stop?: () => void;

  /** Only what may take longer begins the time anew: else texts would wait for ever where one trouble follows the other. */
  begin(patience: number) {
    if (this.stop && patience > this.patience) this.end();
    if (this.stop) return;
    this.patience = patience;
    this.stop = this.watch();
  }

  end = () => {
    this.stop?.();
    this.stop = undefined;
    this.chance.isOver = false;
  };

  /** All that wait now are tried before they are given up, also what is under way. */
  private renew(isOver: boolean) {
    this.chance.isOver = false;
    this.chance = { isOver };
  }

  /** Phones break off what is under way while the user is in another app: that time doesn't count. */
  private watch() {
    let left = this.patience;
    let wasInFront = isInFront();
    const timer = setInterval(() => {
      if (isInFront()) left -= TICK;
      if (left <= 0) this.chance.isOver = true;
    }, TICK);
    const stopWatching = store.subscribe(() => {
      if (isInFront() && !wasInFront) this.renew(left <= 0);
      wasInFront = isInFront();
    });
    AppEventEmitter.on('LOGGED_IN', this.end);
    return () => {
      clearInterval(timer);
      stopWatching();
      AppEventEmitter.off('LOGGED_IN', this.end);
    };
  }
}

const getOutage = oneFor((_: ServerContext) => new Outage());

/** To be called as a text begins to wait. Answers what runs each try to send it, and rejects with `Cancelled` once it is given up. */
export function waitTogether(context: ServerContext) {
  const outage = getOutage(context);
  // What is written after the others were given up is tried once.
  let chance: Chance = outage.chance.isOver ? { isOver: false } : outage.chance;
  return async <T>(send: () => Promise<T>): Promise<T> => {
    if (chance.isOver) throw new Cancelled();
    ({ chance } = outage);
    try {
      const answer = await send();
      outage.end();
      return answer;
    } catch (error) {
      if (isUnanswered(error)) outage.begin(PATIENCE);
      else if (isOneTooMany(error)) outage.begin(PATIENCE_WITH_LIMIT);
      else outage.end();
      throw error;
    }
  };
}
