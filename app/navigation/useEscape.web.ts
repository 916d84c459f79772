import { useEffect, useEffectEvent } from 'react';

import { system } from '@/platform/system';

/** Escape closes what lies over the other screens, unless something above it takes the key. */
export function useEscape(close: () => void) {
  const onEscape = useEffectEvent(() => {
    close();
    return true;
  });
  useEffect(() => {
    const subscription = system.onBackPress(() => onEscape());
    return () => subscription.remove();
  }, []);
}
