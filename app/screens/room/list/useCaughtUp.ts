import { type RefObject, useEffect, useRef } from 'react';

import { CALM_AFTER } from './place';

/** Whether all that was missed stands in the list, which draws it a little after it was stored. Tells when that is so. */
export function useCaughtUp(isBehind: boolean, tell: RefObject<() => void>): () => boolean {
  const since = useRef(Infinity);
  useEffect(() => {
    since.current = isBehind ? Infinity : performance.now();
    if (isBehind) return;
    const timer = setTimeout(() => tell.current(), CALM_AFTER);
    return () => clearTimeout(timer);
  }, [isBehind, tell]);
  return () => performance.now() - since.current >= CALM_AFTER;
}
