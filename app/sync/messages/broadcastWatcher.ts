/*
 * Waits for replies to broadcasts and leads the user by way of the room list to a direct room with
 * the author.
 */
import { takeLatest } from 'typed-redux-saga';

import { NavigationService } from '@/navigation/NavigationService';
import type { replyBroadcast } from '@/store/actions/messages';
import { MESSAGES } from '@/store/actionTypes';

import { findPresent } from '../people/people';
import { goRoom } from '../rooms/goRoom';

function handleReply({ message, room }: ReturnType<typeof replyBroadcast>) {
  const { _id, username, name } = findPresent(message.u);
  NavigationService.navigate('RoomsListView');
  void goRoom({ item: { _id, username, fname: name, t: 'd', search: true }, message, messageRoom: room });
}

/** Answers a message to many in private, to the one who wrote it. */
export function* broadcastWatcher() {
  // The handler returns without waiting for goRoom, so a newer reply finds no running task to
  // cancel.
  yield* takeLatest(MESSAGES.REPLY_BROADCAST, handleReply);
}
