import { type RefObject, useLayoutEffect, useRef } from 'react';

/**
 * What was last drawn with, for a handler that outlives the drawing it was made in. What only effects call is a
 * `useEffectEvent`.
 */
export function useLatest<Value>(value: Value): Readonly<RefObject<Value>> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
