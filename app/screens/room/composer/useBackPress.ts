import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';

import { system } from '@/platform/system';

/** On the screen in front, the back key, or Escape, closes what is open. */
export function useBackPress(isOpen: boolean, close: () => void) {
  const isFocused = useIsFocused();
  const onBack = useEffectEvent(close);
  useEffect(() => {
    if (!isFocused || !isOpen) return;
    const subscription = system.onBackPress(() => {
      onBack();
      return true;
    });
    return () => subscription.remove();
  }, [isFocused, isOpen]);
}
