import { useEffect } from 'react';

import { useAppSelector } from '@/store';
import { isOnline } from '@/store/selectors';
import { getUserPresence } from '@/sync/streams/presence';

/** Asks for the presence of someone on screen, and again with each session: nobody told of changes while there was none. */
export function useAskedPresence(userId: string | undefined) {
  const hasSession = useAppSelector(isOnline);
  useEffect(() => {
    if (userId && hasSession) getUserPresence(userId);
  }, [userId, hasSession]);
}
