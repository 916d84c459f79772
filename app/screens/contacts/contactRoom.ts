import { isBlocked } from '@/lib/rooms';
import { selectReadOnly } from '@/screens/room/isReadOnly';
import { store } from '@/store';
import type { ServerContext } from '@/sync/context';
import type { RoomItem } from '@/sync/rooms/goRoom';
import { getRoomSummary, getSubscriptionByRoomId } from '@/sync/rooms/lookups';

import type { Contact } from './loadContacts';

/** Whether the user may write to a conversation or group. */
export async function isOpenToUser(context: ServerContext, { rid, room }: Contact): Promise<boolean> {
  const known = (await getSubscriptionByRoomId(context, rid)) ?? room;
  return !isBlocked(known) && !selectReadOnly(store.getState(), known);
}

/** What is needed to open it. */
export async function findRoom(
  context: ServerContext,
  { rid, title, accounts, room }: Contact,
): Promise<RoomItem> {
  if (room.t !== 'd') {
    // Fails for a group that is gone.
    const summary = await getRoomSummary(context, rid);
    return room.teamMain ? { ...room, rid } : summary;
  }
  const { t, uids, usernames } = room;
  return { rid, t, uids, usernames, name: accounts?.join(', '), fname: title };
}
