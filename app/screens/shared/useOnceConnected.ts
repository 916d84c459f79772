import { useEffect, useRef } from 'react';

import { AppEventEmitter } from '@/lib/appEvents';
import { mayPass, pauseAfter } from '@/lib/askAgain';

/**
 * While something is missing, has it asked for anew as soon as the server can be reached again, and with growing pauses where
 * the error says that the answer only failed to come.
 */
export function useOnceConnected(isMissing: boolean, ask: () => void, error?: unknown) {
  const failures = useRef(0);
  const comesLater = isMissing && mayPass(error);
  useEffect(() => {
    if (!isMissing) return;
    const askAnew = () => {
      failures.current = 0;
      ask();
    };
    AppEventEmitter.on('LOGGED_IN', askAnew);
    return () => AppEventEmitter.off('LOGGED_IN', askAnew);
  }, [isMissing, ask]);
  useEffect(() => {
    if (!comesLater) return;
    const timer = setTimeout(ask, pauseAfter(++failures.current));
    return () => clearTimeout(timer);
  }, [comesLater, ask, error]);
}
