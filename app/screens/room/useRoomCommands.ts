import { type RefObject, useEffect, useRef } from 'react';

import { device } from '@/platform/device';
import type { RowMessage } from '@/screens/message/MessageContext';
import { handleCommandReplyLatest, handleCommandScroll, onKeyCommand } from '@/lib/keyCommands';

import type { RoomMessageListHandle } from './list/RoomMessageList';

const STEP = 100;

/** What a tablet's keyboard does in a room, beside writing. */
export function useRoomCommands(
  list: RefObject<RoomMessageListHandle | null>,
  reply: (message: RowMessage) => void,
) {
  const latestReply = useRef(reply);
  useEffect(() => {
    latestReply.current = reply;
  });

  useEffect(() => {
    if (!device.isTablet) return;
    return onKeyCommand((key) => {
      if (handleCommandScroll(key)) {
        list.current?.scrollBy(key.input === 'ArrowUp' ? -STEP : STEP);
        return true;
      }
      const newest = handleCommandReplyLatest(key) ? list.current?.getNewest() : undefined;
      if (newest) latestReply.current(newest);
      return Boolean(newest);
    });
  }, [list]);
}
