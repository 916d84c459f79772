import { oneFor } from '@/lib/oneFor';
import { inOrder } from '@/platform/inOrder';

/**
 * Makes a function that runs the jobs of each room one after the other, in the order they are handed in. With a server's
 * database for an owner they are in line also where the user leaves the server and comes back.
 */
export function inTurnByRoom() {
  const turnsOf = oneFor((_: object) => new Map<string, ReturnType<typeof inOrder>>());
  return <T>(owner: object, rid: string, job: () => Promise<T>): Promise<T> => {
    const turns = turnsOf(owner);
    const run = turns.get(rid) ?? inOrder();
    turns.set(rid, run);
    return run(job);
  };
}
