/*
 * Answers a tablet's key presses while the room's screen is focused: it scrolls, opens the room's
 * actions or search, or replies to the newest message. An effect listens only during focus, and
 * each press runs through the checks in order until one returns true.
 */
import { useIsFocused } from '@react-navigation/native';
import { type RefObject, useEffect, useEffectEvent } from 'react';

import {
  handleCommandReplyLatest,
  handleCommandRoomActions,
  handleCommandScroll,
  handleCommandSearchMessages,
  onKeyCommand,
} from '@/lib/keyCommands';
import { device } from '@/platform/device';
import type { KeyPress } from '@/platform/keyCommands.types';
import type { RowMessage } from '@/screens/message/MessageContext';
import type { KnownRoom } from '@/screens/room-info/types';

import type { RoomMessageListHandle } from './list/RoomMessageList';
import { openMessageSearch } from './openMessageSearch';
import { openRoomActions } from './openRoomActions';

const STEP = 100;

/** What a tablet's keyboard does in a room, beside writing. */
export function useRoomCommands(
  list: RefObject<RoomMessageListHandle | null>,
  room: KnownRoom,
  reply: (message: RowMessage) => void,
) {
  // Rooms and threads below this one stay mounted.
  const isFocused = useIsFocused();

  // Sees the list, room and reply of the latest render, though the effect below runs anew only
  // when focus changes.
  const onKey = useEffectEvent((key: KeyPress) => {
    if (handleCommandScroll(key)) {
      list.current?.scrollBy(key.input === 'ArrowUp' ? -STEP : STEP);
      return true;
    }
    if (handleCommandRoomActions(key)) {
      openRoomActions(room);
      return true;
    }
    if (handleCommandSearchMessages(key) && room.rid) {
      openMessageSearch(room.rid);
      return true;
    }
    // Without a list or a message in it there is nothing to reply to, and the press counts as not
    // handled.
    const newest = handleCommandReplyLatest(key) ? list.current?.getNewest() : undefined;
    if (newest) reply(newest);
    return Boolean(newest);
  });
  useEffect(() => {
    if (!device.isTablet || !isFocused) return;
    return onKeyCommand((key) => onKey(key));
  }, [isFocused]);
}
