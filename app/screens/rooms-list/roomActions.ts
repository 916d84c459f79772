import type { SubscriptionRecord } from '@/database';
import { events, logEvent } from '@/lib/log';
import type { RoomType } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import { store } from '@/store';
import { roomsRequest } from '@/store/actions/rooms';
import { getContext, type ServerContext } from '@/sync/context';
import { changeWhenAgreed } from '@/sync/rooms/changeField';
import { leaveScreens } from '@/sync/rooms/openScreens';

type ServerCall = (client: ServerContext['client']) => Promise<unknown>;
type Change = (room: SubscriptionRecord) => void;

/** Tells the user when the server refuses. Answers whether all came about. */
async function changeRoom(rid: string, askServer: ServerCall, failure: string, change: Change) {
  const context = getContext();
  if (!context) return false;
  try {
    return await changeWhenAgreed(context, rid, () => askServer(context.client), change);
  } catch (error) {
    logEvent(failure);
    showFailure(error);
    return false;
  }
}

/** Loads all rooms anew. */
export function refreshRooms() {
  if (!store.getState().rooms.showSearchHeader) store.dispatch(roomsRequest({ allData: true }));
}

/** Each takes what its user saw and turns it round. */
export async function toggleFav(rid: string, favorite: boolean) {
  logEvent(favorite ? events.RL_UNFAVORITE_CHANNEL : events.RL_FAVORITE_CHANNEL);
  const isDone = await changeRoom(
    rid,
    (client) => client.toggleFavorite(rid, !favorite),
    events.RL_TOGGLE_FAVORITE_F,
    (room) => void (room.f = !favorite),
  );
  if (isDone) refreshRooms();
}

export async function toggleRead(rid: string, isRead: boolean) {
  logEvent(isRead ? events.RL_UNREAD_CHANNEL : events.RL_READ_CHANNEL);
  const isDone = await changeRoom(
    rid,
    (client) => client.toggleRead(isRead, rid),
    events.RL_TOGGLE_READ_F,
    (room) => {
      room.alert = isRead;
      if (!isRead) room.unread = room.userMentions = room.groupMentions = 0;
    },
  );
  // Beside the list it would be read again with the next message.
  if (isDone && isRead) leaveScreens([rid]);
}

export async function hideChannel(rid: string, type: RoomType) {
  logEvent(events.RL_HIDE_CHANNEL);
  await changeRoom(
    rid,
    (client) => client.hideRoom(rid, type),
    events.RL_HIDE_CHANNEL_F,
    // Removed, it would come back without what the server tells only when it changes, nor with what was typed.
    (room) => void (room.open = room.alert = false),
  );
}
