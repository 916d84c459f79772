/*
 * Loads a team's rooms from the server in pages and turns them into rows for the list.
 */
import type { ServerRoom } from '@/client/operations/types';
import { readLastMessage } from '@/database';
import type { RoomItem } from '@/screens/rooms-list/RoomsListItem';
import type { LoadPage } from '@/screens/shared/pages';
import type { ServerContext } from '@/sync/context';

/** A room of a team as the server tells it, joined or not. */
export type TeamRoom = RoomItem & Pick<ServerRoom, '_id' | 't' | 'teamDefault'>;

/**
 * The converted fields follow the spread and so replace the server's. A room without lm gets
 * undefined, not an invalid date.
 */
const toRow = (room: ServerRoom): TeamRoom => ({
  ...room,
  rid: room._id,
  lastMessage: readLastMessage(room.lastMessage),
  roomUpdatedAt: room.lm ? new Date(room.lm) : undefined,
});

/**
 * Binds team and filter first; the returned loader then takes only offset and count.
 */
export const loadTeamRooms =
  ({ client }: ServerContext, teamId: string, filter?: string): LoadPage<TeamRoom> =>
  async (offset, count) => {
    const { rooms, total } = await client.getTeamListRoom({ teamId, offset, count, type: 'all', filter });
    return { items: rooms.map(toRow), total };
  };
