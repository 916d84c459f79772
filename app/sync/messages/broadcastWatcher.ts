import { Q } from '@nozbe/watermelondb';
import { call, takeLatest } from 'typed-redux-saga';

import type { SubscriptionRecord } from '@/database';
import { logError } from '@/lib/log';
import { goRoom, type RoomItem } from '@/sync/rooms/goRoom';
import { NavigationService } from '@/navigation/NavigationService';
import { MESSAGES } from '@/store/actionTypes';
import type { replyBroadcast } from '@/store/actions/messages';

import { getContext, isCurrent, type ServerContext } from '../context';

/** The private conversation with a user, begun if there is none. */
async function findConversation({ client, database }: ServerContext, username: string): Promise<RoomItem> {
  const [stored] = await database
    .get<SubscriptionRecord>('subscriptions')
    // A channel may have the name of a person.
    .query(Q.where('t', 'd'), Q.where('name', username))
    .fetch();
  if (stored) return stored;
  const { room } = await client.createDirectMessage(username);
  return { ...room, name: username };
}

function* handleReply({ message }: ReturnType<typeof replyBroadcast>) {
  try {
    const context = getContext();
    if (!context) return;
    NavigationService.navigate('RoomsListView');
    const item = yield* call(findConversation, context, message.u.username);
    if (isCurrent(context)) yield* call(goRoom, { item, message });
  } catch (error) {
    logError(error);
  }
}

/** Answers a message to many in private, to the one who wrote it. */
export function* broadcastWatcher() {
  yield* takeLatest(MESSAGES.REPLY_BROADCAST, handleReply);
}
