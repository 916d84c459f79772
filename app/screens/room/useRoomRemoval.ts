import { useEffect, useEffectEvent } from 'react';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { getRoomTitle } from '@/lib/rooms';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { leaveScreens } from '@/sync/rooms/openScreens';

/** Leaves the screen of a room that the user no longer belongs to. */
export function useRoomRemoval(rid: string, room: Partial<SubscriptionRecord>) {
  const tell = useEffectEvent(() => {
    const state = store.getState();
    const channel = getRoomTitle(room, state.settings, getUserSelector(state).username);
    // With a visitor it is the usual end.
    if (room.t === 'l') showErrorAlert(i18n.t('Conversation_gone'), channel);
    // The server says only that it is over: left elsewhere, deleted, or closed to the user.
    else if (room.t === 'd')
      showErrorAlert(i18n.t('Not_in_chat_any_more', { name: channel }), i18n.t('Oops'));
    else showErrorAlert(i18n.t('Not_in_room_any_more', { channel }), i18n.t('Oops'));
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
