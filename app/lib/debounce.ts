export type Debounced<Args extends unknown[]> = ((...args: Args) => void) & { stop(): void };

/**
 * Folds a burst of calls into one. Trailing by default: the last call runs after `wait` ms of quiet.
 * With `leading` the first call runs at once and the rest of the burst only prolongs it.
 */
export function debounce<Args extends unknown[]>(
  run: (...args: Args) => void,
  wait = 0,
  leading = false,
): Debounced<Args> {
  let timer: ReturnType<typeof setTimeout> | undefined;

  const debounced = (...args: Args) => {
    const runNow = leading && timer === undefined;
    clearTimeout(timer);
    timer = setTimeout(() => {
      timer = undefined;
      if (!leading) run(...args);
    }, wait);
    if (runNow) run(...args);
  };

  return Object.assign(debounced, {
    stop() {
      clearTimeout(timer);
      timer = undefined;
    },
  });
}
