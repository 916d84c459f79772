import { useCallback, useEffect, useState } from 'react';

import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';
import { position } from '@/platform/position';
import type { Coordinates } from '@/platform/position.types';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';
import type { ServerContext } from '@/sync/context';

async function sharePlace({ client }: ServerContext): Promise<Coordinates> {
  const { longitude, latitude } = await position.get();
  const { token = '', id = '' } = getUserSelector(store.getState());
  await client.setLocation([longitude, latitude], token, id);
  return { longitude, latitude };
}

/** Where the user is, once the server knows it too. While it isn't known it is asked for whenever `isWanted` turns true. */
export function usePlace(context: ServerContext | undefined, isWanted: boolean) {
  const [place, setPlace] = useState<Coordinates>();
  const [failure, setFailure] = useState<string>();
  const [attempt, setAttempt] = useState(0);

  const isMissing = isWanted && !place;
  useEffect(() => {
    if (!context || !isMissing) return;
    let isAwaited = true;
    sharePlace(context).then(
      (found) => isAwaited && setPlace(found),
      (error) => {
        logError(error);
        if (isAwaited) setFailure(errorText(error));
      },
    );
    return () => {
      isAwaited = false;
      setFailure(undefined);
    };
  }, [context, isMissing, attempt]);

  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  return { place, failure, retry };
}
