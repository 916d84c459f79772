import { useEffect, useEffectEvent } from 'react';

import type { UseTypedKeys } from './useTypedKeys.types';

/** The keypad hears the keyboard wherever the focus is, and lets no command of the app's through. */
export const useTypedKeys: UseTypedKeys = (onKey) => {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.ctrlKey || event.metaKey || event.altKey) event.stopPropagation();
    else if (event.key === 'Backspace') onKey('');
    else if (/^\d$/.test(event.key) && !event.repeat) onKey(event.key);
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener, true);
    return () => window.removeEventListener('keydown', listener, true);
  }, []);
};
