import { useEffect, useRef } from 'react';

import { announce } from '@/platform/announce';
import { describeMessage } from '@/screens/message/describeMessage';
import type { MessageHost } from '@/screens/message/MessageHost';
import { SYSTEM_MESSAGES } from '@/screens/message/systemMessages';
import { useAppSelector } from '@/store';
import { getRoomInFront } from '@/store/selectors';

import { isMarker, type RecordEntry } from './entries';

/** Has a screen reader say what others write while the user is here, but not what is merely loaded. */
export function useArrivals(
  rows: RecordEntry['record'][] | undefined,
  isLoading: boolean,
  host: MessageHost,
  { rid, tmid }: { rid: string; tmid?: string },
) {
  const isInFront = useAppSelector((state) => {
    const inFront = getRoomInFront(state);
    return inFront?.rid === rid && inFront.tmid === tmid;
  });
  const last = useRef<number>(undefined);
  useEffect(() => {
    // What waits to be sent has the device's time, which may be ahead of all that others will write.
    const newest = rows?.findLast((row) => !isMarker(row) && !row.status);
    if (!newest) return;
    const before = last.current;
    last.current = Math.max(before ?? 0, Number(newest.ts));
    if (isLoading || !isInFront || before === undefined || Number(newest.ts) <= before) return;
    const { t, u } = newest;
    if (u?._id === host.user.id || SYSTEM_MESSAGES.includes(t ?? '')) return;
    announce(describeMessage(newest, undefined, host.timeFormat));
  }, [rows, isLoading, isInFront, host]);
}
