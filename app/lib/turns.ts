import { Cancelled } from './cancelled';

export type Turn = {
  /** Rejects when the turn ends before it has come. */
  due: Promise<void>;
  /** Lets the next one go, or takes this one out of those that wait. */
  end(): void;
};

/** Makes a function that hands out turns: so many go on at a time, in the order in which they ask or the latest first. */
export function takeTurns(places: number, { latestFirst = false } = {}): () => Turn {
  const waiting = new Map<object, () => void>();
  const busy = new Set<object>();

  function letGo() {
    const next = [...waiting];
    if (latestFirst) next.reverse();
    for (const [turn, begin] of next) {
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
    // Those that ask together are seen together.
    void Promise.resolve().then(letGo);
    return {
      due,
      end() {
        if (waiting.delete(turn)) giveUp(new Cancelled());
        else if (busy.delete(turn)) letGo();
      },
    };
  };
}
