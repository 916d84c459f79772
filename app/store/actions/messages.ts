import { MESSAGES } from '../actionTypes';
import type { BroadcastMessage } from '../types';

export const replyBroadcast = (message: BroadcastMessage) => ({ type: MESSAGES.REPLY_BROADCAST, message });
