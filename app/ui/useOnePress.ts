import { useCallback, useRef } from 'react';

import { useLatest } from '@/lib/useLatest';

/** In which a screen opens, so that no second press opens it again. */
const ONE_OPENING = 1000;

/** Answers one lasting function that runs at once, and leaves out what follows sooner than `wait` ms after the last call. */
export function useOnePress<Args extends unknown[]>(
  run: (...args: Args) => void,
  wait = ONE_OPENING,
): (...args: Args) => void {
  const runRef = useLatest(run);
  const lastCall = useRef(-Infinity);

  return useCallback(
    (...args: Args) => {
      const now = Date.now();
      const isRepeated = now - lastCall.current < wait;
      lastCall.current = now;
      if (!isRepeated) runRef.current(...args);
    },
    [runRef, wait],
  );
}
