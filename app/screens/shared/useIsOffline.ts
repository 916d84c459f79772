import { useEffect, useState } from 'react';

import { useAppSelector } from '@/store';
import { isOnline } from '@/store/selectors';

/** Connecting, at the start as after a short gap, is no news. */
const USUAL_CONNECTING = 3000;

/** Whether the server has been out of reach for longer than usual. */
export function useIsOffline() {
  const isConnected = useAppSelector(isOnline);
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    if (isConnected) return;
    const timer = setTimeout(() => setIsLate(true), USUAL_CONNECTING);
    return () => {
      clearTimeout(timer);
      setIsLate(false);
    };
  }, [isConnected]);
  return isLate;
}
