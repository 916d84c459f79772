import { oneFor } from '@/lib/oneFor';
import { inOrder } from '@/platform/inOrder';

import type { ServerContext } from '../context';

/** Makes a function that runs the jobs of each room one after the other, in the order they are handed in. */
export function inTurnByRoom() {
  const turnsOf = oneFor((_: ServerContext) => new Map<string, ReturnType<typeof inOrder>>());
  return <T>(context: ServerContext, rid: string, job: () => Promise<T>): Promise<T> => {
    const turns = turnsOf(context);
    const run = turns.get(rid) ?? inOrder();
    turns.set(rid, run);
    return run(job);
  };
}
