import { useEffect, useState } from 'react';

import type { SubscriptionRecord } from '@/database';
import type { RoomType } from '@/lib/rooms';
import { useAppSelector } from '@/store';
import { isCurrent, type ServerContext } from '@/sync/context';
import { followRoom, loadLatestMessages, loadThreadMessages, readMessages } from '@/sync/messages';
import { getSubscriptionByRoomId } from '@/sync/rooms/lookups';

type Place = { rid: string; t?: RoomType; tmid?: string };

const findUnreadSince = (room: SubscriptionRecord) =>
  room.alert || room.unread > 0 || room.userMentions > 0 ? (room.ls?.getTime() ?? null) : null;

/** Brings what the screen shows up to date and keeps it so. */
export function useRoomHistory(context: ServerContext, place: Place, room?: SubscriptionRecord) {
  const { rid, t, tmid } = place;
  const isAuthenticated = useAppSelector((state) => state.login.isAuthenticated);
  const [isLoading, setLoading] = useState(true);
  // Since when messages were unread as the room was opened; reading them moves the room's own time.
  const [unreadSince, setUnreadSince] = useState<number | null>();
  if (unreadSince === undefined && room) setUnreadSince(findUnreadSince(room));

  useEffect(() => {
    if (tmid) return;
    const { stop } = followRoom(context, rid);
    return stop;
  }, [context, rid, tmid]);

  useEffect(() => {
    if (!isAuthenticated) return;
    let isShown = true;
    const load = async () => {
      try {
        if (tmid) return await loadThreadMessages(context, { tmid, rid });
        await loadLatestMessages(context, { rid, t });
        const stored = await getSubscriptionByRoomId(context, rid);
        if (!stored || !isShown || !isCurrent(context)) return;
        // What came only now is as unread as what was there.
        setUnreadSince((since) => since ?? findUnreadSince(stored));
        await readMessages(context, rid);
      } catch {
        // Reported where it failed. What is stored stands, and the next connection tries again.
      } finally {
        if (isShown) setLoading(false);
      }
    };
    void load();
    return () => {
      isShown = false;
    };
  }, [context, rid, t, tmid, isAuthenticated]);

  return { isLoading, unreadSince: tmid ? null : unreadSince, forgetUnread: () => setUnreadSince(null) };
}
