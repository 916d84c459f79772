import { useEffect } from 'react';

import { AppEventEmitter } from '@/lib/appEvents';

/** While something is missing, has it asked for anew as soon as the server can be reached again. */
export function useOnceConnected(isMissing: boolean, ask: () => void) {
  useEffect(() => {
    if (!isMissing) return;
    AppEventEmitter.on('connected', ask);
    return () => AppEventEmitter.off('connected', ask);
  }, [isMissing, ask]);
}
