import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';

import { system } from '@/platform/system';

/** Offers the back key, or Escape, to what is open on the screen in front. `close` answers whether there was anything. */
export function useBackPress(close: () => boolean) {
  const isFocused = useIsFocused();
  const onBack = useEffectEvent(close);
  useEffect(() => {
    if (!isFocused) return;
    const subscription = system.onBackPress(() => onBack());
    return () => subscription.remove();
  }, [isFocused]);
}
