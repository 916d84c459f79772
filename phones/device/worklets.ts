import type { Foreign, Phone } from './phone';

/**
 * Of what is meant for the phone's second thread, only the setting of shared values is done: the script reads there what was set
 * in an earlier turn. Everything else is put in a box and never runs, so that animations stand still.
 */
export function installWorklets({ global, copy, inside }: Phone) {
  const box = inside('(value) => ({ value })');
  const shared = new Map<Foreign, unknown>();

  const open = (boxed: Foreign): Foreign => {
    if (shared.has(boxed)) return boxed;
    const { value } = boxed;
    if (Array.isArray(value)) return copy([]).concat(value.map(open));
    if (!value || typeof value !== 'object') return value;
    return Object.assign(
      copy({}),
      Object.fromEntries(Object.entries(value).map(([key, each]) => [key, open(each)])),
    );
  };
  const closureOf = (worklet: Foreign): Foreign => worklet.value.__closure.value;

  const createProxy = (members: Record<string, unknown>) =>
    new Proxy(members, {
      get: (target, name) => (typeof name === 'string' ? (target[name] ?? box) : undefined),
    });
  global.__workletsModuleProxy = createProxy({
    createSerializableNull: () => box(null),
    createShareable(_thread: number, initial: Foreign) {
      const value = copy({});
      shared.set(value, open(initial));
      return value;
    },
    // It has always changed there since it was last read.
    synchronizableGetBlocking: () => true,
    runOnUISync: (worklet: Foreign) => shared.get(closureOf(worklet).args.value[0]),
    scheduleOnUI(jobs: Foreign) {
      setTimeout(() => {
        for (const job of jobs.value) {
          const { mutable, newValue } = closureOf(closureOf(job).workletFunction);
          // An animation is a function.
          if (newValue && !newValue.value?.__workletHash) shared.set(mutable, open(newValue));
        }
      });
    },
  });
  global.__reanimatedModuleProxy = createProxy({ getSettledUpdates: () => copy([]) });
  global._getAnimationTimestamp = () => performance.now();
}
