import type { RoomType, ServerRoom } from '@/client/operations/types';

import type { ServerContext } from '../context';
import { lookUp } from '../lookUp';

export const getSubscriptionByRoomId = lookUp((database) => database.get('subscriptions'));

export type RoomSummary = Pick<ServerRoom, 'name' | 'fname' | 't' | 'teamId' | 'joinCodeRequired'> & {
  rid: string;
};

/** What is needed to open a room, also one that the user has not joined. */
export async function getRoomSummary(context: ServerContext, rid: string): Promise<RoomSummary> {
  const stored = await getSubscriptionByRoomId(context, rid);
  if (stored) return { rid, name: stored.name, fname: stored.fname, t: stored.t as RoomType };
  const { room } = await context.client.getRoomInfo(rid);
  const { name, fname, t, teamId, joinCodeRequired } = room;
  return { rid, name, fname, t, teamId, joinCodeRequired };
}
