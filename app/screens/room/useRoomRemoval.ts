import { useEffect, useRef } from 'react';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { getRoomTitle } from '@/lib/rooms';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

/** Leaves the screen of a room that the user no longer belongs to. */
export function useRoomRemoval(rid: string, room: Partial<SubscriptionRecord>) {
  const latest = useRef(room);
  useEffect(() => {
    latest.current = room;
  });

  useEffect(() => {
    const onRemoved = (removed: { rid: string }) => {
      if (removed.rid !== rid) return;
      const state = store.getState();
      const channel = getRoomTitle(latest.current, state.settings, getUserSelector(state).username);
      // Beside the rooms list the screen stays, without a room.
      NavigationService.navigate(state.app.isMasterDetail ? 'RoomView' : 'RoomsListView');
      showErrorAlert(i18n.t('You_were_removed_from_channel', { channel }), i18n.t('Oops'));
    };
    AppEventEmitter.on('ROOM_REMOVED', onRemoved);
    return () => AppEventEmitter.off('ROOM_REMOVED', onRemoved);
  }, [rid]);
}
