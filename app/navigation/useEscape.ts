import { useEffect, useEffectEvent } from 'react';

import { system } from '@/platform/system';

/** Escape closes what lies over the other screens, unless something above it takes the key. */
export function useEscape(close: () => void) {
  const onEscape = useEffectEvent(close);
  useEffect(() => {
    const subscription = system.onEscape(() => onEscape());
    return () => subscription.remove();
  }, []);
}
