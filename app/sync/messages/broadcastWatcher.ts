import { call, takeLatest } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import type { replyBroadcast } from '@/store/actions/messages';
import { MESSAGES } from '@/store/actionTypes';

import { getContext, isCurrent } from '../context';
import { findConversation } from '../rooms/findConversation';
import { goRoom } from '../rooms/goRoom';

function* handleReply({ message }: ReturnType<typeof replyBroadcast>) {
  try {
    const context = getContext();
    if (!context) return;
    NavigationService.navigate('RoomsListView');
    const item = yield* call(findConversation, context, message.u);
    if (isCurrent(context)) yield* call(goRoom, { item, message });
  } catch (error) {
    logError(error);
  }
}

/** Answers a message to many in private, to the one who wrote it. */
export function* broadcastWatcher() {
  yield* takeLatest(MESSAGES.REPLY_BROADCAST, handleReply);
}
