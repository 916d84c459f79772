import { useEffect, useSyncExternalStore } from 'react';

let holders = 0;
const listeners = new Set<() => void>();

function change(by: number) {
  holders += by;
  listeners.forEach((listener) => listener());
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/**
 * Keeps the window in one column or in two, whatever its width becomes: the other layout begins at its first screen, and
 * what isn't finished would be lost.
 */
export function useHeldLayout(isHeld = true) {
  useEffect(() => {
    if (!isHeld) return undefined;
    change(1);
    return () => change(-1);
  }, [isHeld]);
}

/** Whether something unfinished would be lost with the screens. */
export const isLayoutHeld = () => holders > 0;

export const useIsLayoutHeld = () => useSyncExternalStore(subscribe, isLayoutHeld);
