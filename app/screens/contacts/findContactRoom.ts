import { isBlocked } from '@/lib/rooms';
import { selectReadOnly } from '@/screens/room/isReadOnly';
import { store } from '@/store';
import type { ServerContext } from '@/sync/context';
import type { RoomItem } from '@/sync/rooms/goRoom';
import { getRoomSummary, getSubscriptionByRoomId } from '@/sync/rooms/lookups';

import type { Contact } from './loadContacts';

/** The room to open or to write to; none where the user may not write to the person. */
export async function findContactRoom(
  context: ServerContext,
  { rid, title, room }: Contact,
): Promise<RoomItem | undefined> {
  if (room.t !== 'd') return room.teamMain ? { ...room, rid } : getRoomSummary(context, rid);
  const known = (await getSubscriptionByRoomId(context, rid)) ?? room;
  if (isBlocked(known) || selectReadOnly(store.getState(), known)) return undefined;
  const { t, uids, usernames } = room;
  return { rid, t, uids, usernames, name: known.name, fname: title };
}
