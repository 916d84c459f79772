// For tests of code whose timers outlast what they were set for, as limits do: they would go off after the tests.

const timers = new Set<ReturnType<typeof setTimeout>>();
let isOver = false;

for (const name of ['setTimeout', 'setInterval'] as const) {
  const start = globalThis[name] as (...args: unknown[]) => ReturnType<typeof setTimeout>;
  const startKnown = (...args: unknown[]) => {
    const timer = start(...args);
    if (isOver) clearTimeout(timer);
    else timers.add(timer);
    return timer;
  };
  globalThis[name] = startKnown as never;
}

/** Ends every timer set since this module was loaded, and those that work under way still sets. */
export function endTimers() {
  isOver = true;
  timers.forEach(clearTimeout);
}
