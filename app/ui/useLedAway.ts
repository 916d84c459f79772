import { useEffect } from 'react';

import { AppEventEmitter } from '@/lib/appEvents';
import { useLatest } from '@/lib/useLatest';

/** Closes what is offered on a screen when the app takes its user elsewhere. */
export function useLedAway(close: () => void) {
  const latest = useLatest(close);
  useEffect(() => {
    const leave = () => latest.current();
    AppEventEmitter.on('LED_AWAY', leave);
    return () => AppEventEmitter.off('LED_AWAY', leave);
  }, [latest]);
}
