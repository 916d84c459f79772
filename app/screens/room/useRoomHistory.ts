import { useCallback, useEffect, useState } from 'react';

import { isStorageFailure, type SubscriptionRecord } from '@/database';
import { errorText } from '@/lib/errorText';
import type { RoomType } from '@/lib/rooms';
import { useOnceConnected } from '@/screens/shared/useOnceConnected';
import { useAppSelector } from '@/store';
import { isCurrent, type ServerContext } from '@/sync/context';
import { followRoom, loadLatestMessages, loadThreadMessages, noteSeen, readMessages } from '@/sync/messages';
import { getSubscriptionByRoomId } from '@/sync/rooms/lookups';

/** The user may make room on the device at any time. */
const RETRY_PAUSE = 10_000;

type Place = { rid: string; t?: RoomType; tmid?: string };

type Outcome = { failure?: string; /** The device could not store it. */ isUnstored?: boolean };

const toOutcome = (error: unknown): Outcome => ({
  failure: errorText(error),
  isUnstored: isStorageFailure(error),
});

const findUnreadSince = (room: SubscriptionRecord) =>
  room.alert || room.unread > 0 || room.userMentions > 0 ? (room.ls?.getTime() ?? null) : null;

/** Brings what the screen shows up to date and keeps it so. */
export function useRoomHistory(context: ServerContext, place: Place, room?: SubscriptionRecord) {
  const { rid, t, tmid } = place;
  const isAuthenticated = useAppSelector((state) => state.login.isAuthenticated);
  /** Of the last load; none while it is under way. */
  const [outcome, setOutcome] = useState<Outcome>();
  const [attempt, setAttempt] = useState(0);
  // Since when messages were unread as the room was opened; reading them moves the room's own time.
  const [unreadSince, setUnreadSince] = useState<number | null>();
  if (unreadSince === undefined && room) setUnreadSince(findUnreadSince(room));

  useEffect(() => {
    if (tmid) return;
    void noteSeen(context, rid);
    const { stop } = followRoom(context, rid, (error) => setOutcome(toOutcome(error)));
    return stop;
  }, [context, rid, tmid]);

  useEffect(() => {
    if (!isAuthenticated) return;
    let isShown = true;
    const load = async () => {
      try {
        await (tmid ? loadThreadMessages(context, { tmid, rid }) : loadLatestMessages(context, { rid, t }));
      } catch (error) {
        // Reported where it failed. What is stored stands.
        if (isShown) setOutcome(toOutcome(error));
        return;
      }
      if (isShown) setOutcome({});
      const stored = tmid ? null : await getSubscriptionByRoomId(context, rid);
      if (!stored || !isShown || !isCurrent(context)) return;
      // What came only now is as unread as what was there.
      setUnreadSince((since) => since ?? findUnreadSince(stored));
      await readMessages(context, rid);
    };
    void load();
    return () => {
      isShown = false;
    };
  }, [context, rid, t, tmid, isAuthenticated, attempt]);

  const retry = useCallback(() => {
    setOutcome(undefined);
    setAttempt((count) => count + 1);
  }, []);
  const failure = outcome?.failure;
  useOnceConnected(!!failure, retry);
  useEffect(() => {
    if (!outcome?.isUnstored) return;
    // Meanwhile the reason stays in sight.
    const timer = setTimeout(() => setAttempt((count) => count + 1), RETRY_PAUSE);
    return () => clearTimeout(timer);
  }, [outcome]);

  return {
    isLoading: !outcome,
    failure,
    retry,
    unreadSince: tmid ? null : unreadSince,
    forgetUnread: () => setUnreadSince(null),
  };
}
