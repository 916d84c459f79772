import { useEffect, useRef, useState } from 'react';
import type { View } from 'react-native';

import { takeTurns } from '@/lib/turns';

import { stopLoading } from './stopLoading';

/**
 * There are few connections to a server. Pictures and videos that took them all would keep out whatever else is said or read.
 * What has come into view last is looked at now.
 */
const takeTurn = {
  picture: takeTurns(2, { latestFirst: true }),
  video: takeTurns(1, { latestFirst: true }),
};

/**
 * Whether something large may be loaded by now, in a frame that takes the ref. It has its turn until it is done or gone. Each
 * further attempt waits for another.
 */
export function useTurnToLoad(kind: 'picture' | 'video', isDone: boolean, attempt = '') {
  const [due, setDue] = useState<string>();
  const frame = useRef<View>(null);
  useEffect(() => {
    if (isDone) return;
    const loading = frame.current;
    const turn = takeTurn[kind]();
    turn.due.then(
      () => setDue(attempt),
      () => {},
    );
    return () => {
      stopLoading(loading);
      turn.end();
    };
  }, [kind, isDone, attempt]);
  return { isDue: isDone || due === attempt, frame };
}
