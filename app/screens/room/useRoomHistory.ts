import { useCallback, useEffect, useRef, useState } from 'react';

import type { SubscriptionRecord } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { errorText } from '@/lib/errorText';
import type { RoomType } from '@/lib/rooms';
import { store, useAppSelector } from '@/store';
import { isOnline } from '@/store/selectors';
import { isCurrent, type ServerContext } from '@/sync/context';
import { followRoom, loadThreadMessages } from '@/sync/messages';
import { loadUntilThere, type OnLoad } from '@/sync/messages/loadUntilThere';
import { hasAllMessages } from '@/sync/messages/roomKnowledge';
import { getSubscriptionByRoomId } from '@/sync/rooms/lookups';

type Place = { rid: string; t?: RoomType; tmid?: string };

const findUnreadSince = (room: SubscriptionRecord) =>
  room.alert || room.unread > 0 || room.userMentions > 0 ? (room.ls?.getTime() ?? null) : null;

/** Loads a thread, and anew with each connection. New replies come with what the room's screen below it follows. */
function keepThreadLoaded(context: ServerContext, place: { rid: string; tmid: string }, onLoad: OnLoad) {
  let isShown = true;
  const load = () =>
    void loadUntilThere(context, `thread ${place.tmid}`, () => loadThreadMessages(context, place), {
      isWanted: () => isShown,
      onLoad,
    });
  AppEventEmitter.on('LOGGED_IN', load);
  if (store.getState().login.isAuthenticated) load();
  return {
    load,
    stop() {
      isShown = false;
      AppEventEmitter.off('LOGGED_IN', load);
    },
  };
}

/** Brings what the screen shows up to date and keeps it so. */
export function useRoomHistory(context: ServerContext, place: Place, room?: SubscriptionRecord) {
  const { rid, t, tmid } = place;
  /** Of the last load; none until the first has ended. */
  const [outcome, setOutcome] = useState<{ failure?: string }>();
  // Since when messages were unread as the room was opened; reading them moves the room's own time.
  const [unreadSince, setUnreadSince] = useState<number | null>();
  if (unreadSince === undefined && room) setUnreadSince(findUnreadSince(room));
  const load = useRef<() => void>(undefined);
  const isConnected = useAppSelector(isOnline);
  const [isBehind, setBehind] = useState(true);
  if (!isConnected && !isBehind) setBehind(true);

  useEffect(() => {
    let isFirst = true;
    const onLoad: OnLoad = async (error) => {
      // Reported where it failed. What is stored stands.
      setOutcome(error === undefined ? {} : { failure: errorText(error) });
      setBehind(error !== undefined);
      if (error !== undefined || !isFirst || tmid) return;
      isFirst = false;
      const stored = await getSubscriptionByRoomId(context, rid);
      if (!stored || !load.current || !isCurrent(context)) return;
      // What came only now is as unread as what was there.
      setUnreadSince((since) => since ?? findUnreadSince(stored));
      followed.read?.();
    };
    const followed: { load(): void; stop(): void; read?(): void } = tmid
      ? keepThreadLoaded(context, { rid, tmid }, onLoad)
      : followRoom(context, rid, { t, onLoad });
    load.current = followed.load;
    return () => {
      load.current = undefined;
      followed.stop();
    };
  }, [context, rid, t, tmid]);

  const retry = useCallback(() => {
    setOutcome(undefined);
    load.current?.();
  }, []);

  return {
    isLoading: !outcome,
    /** What was written while nobody listened may still come. */
    isBehind,
    // While only changes may be missing, there is nothing to do for the user.
    failure: isConnected && !tmid && room && hasAllMessages(room) ? undefined : outcome?.failure,
    retry,
    unreadSince: tmid ? null : unreadSince,
    // Not null, for which the first load would look again.
    forgetUnread: () => setUnreadSince(Infinity),
  };
}
