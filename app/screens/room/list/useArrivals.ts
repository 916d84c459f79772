import { useEffect, useRef } from 'react';

import i18n from '@/i18n';
import { MessageStatus } from '@/lib/messageStatus';
import { announce } from '@/platform/announce';
import { describeMessage } from '@/screens/message/describeMessage';
import type { MessageHost } from '@/screens/message/MessageHost';
import { isFromIgnored } from '@/screens/message/readText';
import { SYSTEM_MESSAGES } from '@/screens/message/systemMessages';
import { useAppSelector } from '@/store';
import { getRoomInFront } from '@/store/selectors';

import { isMarker, type RecordEntry } from './entries';

/**
 * Has a screen reader say what others write while the user is here, but not what is merely loaded; and what the user wrote
 * and the server did not take.
 */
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
  const sending = useRef(new Set<string>());
  useEffect(() => {
    if (!rows) return;
    const refused = rows.filter(
      ({ id, status }) => status === MessageStatus.ERROR && sending.current.has(id),
    );
    sending.current = new Set(rows.filter(({ status }) => status === MessageStatus.TEMP).map(({ id }) => id));
    if (isInFront) refused.forEach((row) => announce(describeMessage(row, host)));

    // What waits to be sent has the device's time, which may be ahead of all that others will write.
    const received = rows.filter((row) => !isMarker(row) && !row.status);
    const before = last.current;
    last.current = Math.max(before ?? 0, ...received.slice(-1).map(({ ts }) => Number(ts)));
    if (isLoading || !isInFront || before === undefined) return;
    const news = received.filter(
      (row) =>
        Number(row.ts) > before &&
        row.u?._id !== host.user.id &&
        !SYSTEM_MESSAGES.includes(row.t ?? '') &&
        !isFromIgnored(row, host),
    );
    const newest = news.at(-1);
    if (!newest) return;
    const description = describeMessage(newest, host);
    announce(
      news.length > 1 ? `${i18n.t('N_new_messages', { n: news.length })}, ${description}` : description,
    );
  }, [rows, isLoading, isInFront, host]);
}
