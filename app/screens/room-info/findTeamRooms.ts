import { Q } from '@nozbe/watermelondb';

import { getRoomTitle } from '@/lib/rooms';
import { store } from '@/store';
import type { ServerContext } from '@/sync/context';

import type { SelectListItem } from './types';

/** The rooms of a team that someone belongs to. Marked are those that have no other owner. */
export async function findTeamRooms(
  { client, database }: ServerContext,
  teamId: string,
  userId: string,
): Promise<SelectListItem[]> {
  const { rooms } = await client.teamListRoomsOfUser({ teamId, userId });
  // The server tells only the name for addresses; the user knows the rooms by their titles.
  const ids = rooms.map(({ _id }) => _id);
  const stored = await database
    .get('subscriptions')
    .query(Q.where('id', Q.oneOf(ids)))
    .fetch();
  const { settings } = store.getState();
  return rooms.map(({ _id, name, isLastOwner }) => {
    const room = stored.find(({ id }) => id === _id);
    return { rid: _id, name, fname: room && getRoomTitle(room, settings), t: room?.t, alert: isLastOwner };
  });
}
