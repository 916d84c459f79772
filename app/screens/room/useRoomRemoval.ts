import { useEffect, useEffectEvent } from 'react';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { getRoomTitle } from '@/lib/rooms';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { leaveScreens } from '@/sync/rooms/openScreens';

import { explainLoss } from './explainLoss';

/** Leaves the screen of a room that the user no longer belongs to. */
export function useRoomRemoval(rid: string, room: Partial<SubscriptionRecord>) {
  const tell = useEffectEvent(() => {
    const state = store.getState();
    const name = getRoomTitle(room, state.settings, getUserSelector(state).username);
    // With a visitor it is the usual end.
    showErrorAlert(explainLoss(room.t, name), room.t === 'l' ? name : i18n.t('Oops'));
  });

  useEffect(() => {
    const onRemoved = (removed: { rid: string }) => {
      // A thread's screen above the room's hears of it too, and only one of them is to tell.
      if (removed.rid === rid && leaveScreens([rid])) tell();
    };
    AppEventEmitter.on('ROOM_REMOVED', onRemoved);
    return () => AppEventEmitter.off('ROOM_REMOVED', onRemoved);
  }, [rid]);
}
