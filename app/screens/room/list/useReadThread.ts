import { useEffect } from 'react';

import { logError } from '@/lib/log';
import { useAppSelector } from '@/store';
import { getRoomInFront } from '@/store/selectors';
import { getContext } from '@/sync/context';

const QUIET = 300;

/** Tells the server that a thread's replies have been seen, once they and any further ones stand there. */
export function useReadThread(tmid: string | undefined, rows: unknown[] | undefined) {
  const isInFront = useAppSelector((state) => getRoomInFront(state)?.tmid === tmid);
  useEffect(() => {
    if (!tmid || !rows || !isInFront) return;
    const timer = setTimeout(() => getContext()?.client.readThreads(tmid).catch(logError), QUIET);
    return () => clearTimeout(timer);
  }, [tmid, rows, isInFront]);
}
