import { useIsFocused } from '@react-navigation/native';
import { useCallback, useEffect, useEffectEvent, useState } from 'react';

import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';
import { getContext, type ServerContext } from '@/sync/context';

import { useOnceConnected } from './useOnceConnected';

type Outcome<T> = { key?: string; answer?: T; error?: unknown };

/**
 * What the server answers to a screen's question, which `key` tells from others: none without one. An answer to an earlier
 * question counts for nothing, and what failed is asked again with the next connection. When the user comes back to the screen
 * it is asked anew; until there is another, the last answer stands, and until the first what `recall` finds on the device.
 */
export function useAnswer<T>(
  key: string | undefined,
  ask: (context: ServerContext) => Promise<T>,
  recall?: (context: ServerContext) => Promise<T | undefined>,
) {
  const [context] = useState(getContext);
  const isFocused = useIsFocused();
  const [attempt, setAttempt] = useState(0);
  const [outcome, setOutcome] = useState<Outcome<T>>({});
  const askNow = useEffectEvent(ask);
  const recallNow = useEffectEvent((context: ServerContext) => recall?.(context));

  useEffect(() => {
    if (!context || key === undefined) return;
    let isAwaited = true;
    const show = (answer: T | undefined) => {
      if (!isAwaited || answer === undefined) return;
      setOutcome((last) => (last.key !== key ? { key, answer } : { answer, ...last }));
    };
    recallNow(context)?.then(show, logError);
    return () => {
      isAwaited = false;
    };
  }, [context, key]);

  useEffect(() => {
    if (!context || key === undefined || !isFocused) return;
    let isAwaited = true;
    askNow(context).then(
      (answer) => isAwaited && setOutcome({ key, answer }),
      (error) => {
        logError(error);
        if (isAwaited) setOutcome((last) => ({ ...(last.key === key && last), key, error }));
      },
    );
    return () => {
      isAwaited = false;
    };
  }, [context, key, attempt, isFocused]);

  // By itself, with the reason in sight meanwhile.
  const askAnew = useCallback(() => setAttempt((count) => count + 1), []);
  const retry = useCallback(() => {
    setOutcome((last) => ({ ...last, error: undefined }));
    askAnew();
  }, [askAnew]);
  const { answer, error } = outcome.key === key ? outcome : {};
  const hasFailed = error !== undefined;
  useOnceConnected(hasFailed, askAnew, error);

  return { answer, error, failure: hasFailed ? errorText(error) : undefined, retry };
}
