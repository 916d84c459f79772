import { useCallback, useEffect, useRef, useState } from 'react';

import { events, logEvent } from '@/lib/log';
import { repeat } from '@/platform/repeat';
import { useAppSelector } from '@/store';
import { isAppInFront } from '@/store/selectors';
import { getContext } from '@/sync/context';

/** Whoever leaves sooner has not joined. */
const START_DELAY = 1000;
/** The server takes a call for ended when it hears nothing of it for some time. */
const KEEP_ALIVE = 10_000;

/**
 * The course of a call: it starts after a moment, is kept alive while the user takes part, and ends for good. Its screen is
 * no longer focused once the user has left, though it is still seen going.
 */
export function useCall(rid: string, isFocused: boolean) {
  const [context] = useState(getContext);
  const [state, setState] = useState<'waiting' | 'started' | 'joined'>('waiting');
  const keepAlive = useRef<() => void>(undefined);

  const stop = useCallback(() => {
    logEvent(events.JM_CONFERENCE_TERMINATE);
    keepAlive.current?.();
    keepAlive.current = undefined;
  }, []);

  // Nobody is to be heard while the lock still waits for them, as after a notification of a call, or while they are elsewhere.
  const isInFront = useAppSelector(isAppInFront);
  const isDue = isFocused && isInFront && state === 'waiting';
  useEffect(() => {
    if (!isDue) return undefined;
    const start = setTimeout(() => setState('started'), START_DELAY);
    return () => clearTimeout(start);
  }, [isDue]);

  useEffect(() => stop, [stop]);

  const onJoined = useCallback(() => {
    logEvent(events.JM_CONFERENCE_JOIN);
    setState('joined');
    const tell = () => void context?.client.updateJitsiTimeout(rid).catch(() => {});
    tell();
    keepAlive.current?.();
    keepAlive.current = repeat(tell, KEEP_ALIVE);
  }, [context, rid]);

  return { state, onJoined, stop };
}
