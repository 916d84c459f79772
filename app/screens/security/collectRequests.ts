import { useSyncExternalStore } from 'react';

import { AppEventEmitter, type AppEvents } from '@/lib/appEvents';

/**
 * Answers a hook for all who wait for the same answer of the user, and how to send them away once they have it. They are kept
 * outside of the screens: a phone's system may draw these anew, and whoever waits still does.
 */
export function collectRequests<Name extends 'LOCAL_AUTHENTICATE' | 'CHANGE_PASSCODE'>(name: Name) {
  let requests: readonly AppEvents[Name][] = [];
  const listeners = new Set<() => void>();
  const update = (next: typeof requests) => {
    requests = next;
    listeners.forEach((listener) => listener());
  };
  const subscribe = (listener: () => void) => {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  };
  const clear = () => update([]);
  AppEventEmitter.on(name, (request) => update([...requests, request]));
  return () => [useSyncExternalStore(subscribe, () => requests), clear] as const;
}
