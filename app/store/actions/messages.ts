import type { RoomNaming } from '@/lib/rooms';

import { MESSAGES } from '../actionTypes';
import type { BroadcastMessage } from '../types';

/** `room` is where the message stands. */
export const replyBroadcast = (message: BroadcastMessage, room: RoomNaming) => ({
  type: MESSAGES.REPLY_BROADCAST,
  message,
  room,
});
