import { useCallback, useEffect, useState } from 'react';

import { AppEventEmitter, type AppEvents } from '@/lib/appEvents';

/** All who wait for the same answer of the user, and how to send them away once they have it. */
export function useRequests<Name extends 'LOCAL_AUTHENTICATE' | 'CHANGE_PASSCODE'>(name: Name) {
  const [requests, setRequests] = useState<AppEvents[Name][]>([]);

  useEffect(() => {
    const add = (request: AppEvents[Name]) => setRequests((waiting) => [...waiting, request]);
    AppEventEmitter.on(name, add);
    return () => AppEventEmitter.off(name, add);
  }, [name]);

  return [requests, useCallback(() => setRequests([]), [])] as const;
}
