import { useEffect, useState } from 'react';
import { AppState } from 'react-native';

import { device } from '@/platform/device';

/** Longer than Android needs to give a new window the focus. */
const LONGEST = 400;

/** Whether a window that was drawn with this has the focus: before, Android opens no keyboard for its fields. */
export function useWindowFocus(): boolean {
  const [hasFocus, setFocus] = useState(device.isIOS);
  useEffect(() => {
    if (hasFocus) return undefined;
    const take = () => setFocus(true);
    // The app's own window tells that it has lost it. Where another layer had it, nobody does.
    const subscription = AppState.addEventListener('blur', take);
    const timer = setTimeout(take, LONGEST);
    return () => {
      subscription.remove();
      clearTimeout(timer);
    };
  }, [hasFocus]);
  return hasFocus;
}
