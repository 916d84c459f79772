import { Cancelled } from './cancelled';

export type Turn = {
  /** Rejects when the turn ends before it has come. */
  due: Promise<void>;
  /** Lets the next one go, or takes this one out of those that wait. */
  end(): void;
};

/** Makes a function that hands out turns: so many go on at a time, in the order in which they ask. */
export function takeTurns(places: number): () => Turn {
  const waiting = new Map<object, () => void>();
  const busy = new Set<object>();

  function letGo() {
    for (const [turn, begin] of waiting) {
      if (busy.size >= places) return;
      waiting.delete(turn);
      busy.add(turn);
      begin();
    }
  }

  return () => {
    const turn = {};
    let giveUp!: (reason: Cancelled) => void;
    const due = new Promise<void>((resolve, reject) => {
      giveUp = reject;
      waiting.set(turn, resolve);
    });
    // Whoever has ended it need not hear of it.
    due.catch(() => {});
    letGo();
    return {
      due,
      end() {
        if (waiting.delete(turn)) giveUp(new Cancelled());
        else if (busy.delete(turn)) letGo();
      },
    };
  };
}
