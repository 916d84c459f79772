import { useEffect, useEffectEvent } from 'react';

import { backHandlers } from '@/platform/backHandlers';

/** Escape closes what lies over the other screens, unless something above it takes the key. */
export function useEscape(close: () => void) {
  const onEscape = useEffectEvent(() => {
    close();
    return true;
  });
  useEffect(() => {
    const subscription = backHandlers.add(() => onEscape(), { onlyEscape: true });
    return () => subscription.remove();
  }, []);
}
