import { type RefObject, useEffect, useRef } from 'react';

import { AppEventEmitter, type AppEvents } from '@/lib/appEvents';
import { device } from '@/platform/device';
import type { RowMessage } from '@/screens/message/MessageContext';
import { handleCommandReplyLatest, handleCommandScroll } from '@/lib/keyCommands';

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
    const onCommand = ({ event }: AppEvents['KEY_COMMAND']) => {
      if (handleCommandScroll(event)) list.current?.scrollBy(event.input === 'ArrowUp' ? -STEP : STEP);
      if (handleCommandReplyLatest(event)) {
        const newest = list.current?.getNewest();
        if (newest) latestReply.current(newest);
      }
    };
    AppEventEmitter.on('KEY_COMMAND', onCommand);
    return () => AppEventEmitter.off('KEY_COMMAND', onCommand);
  }, [list]);
}
