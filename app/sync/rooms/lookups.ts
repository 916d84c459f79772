import type { RoomType, ServerRoom } from '@/client/operations/types';
import { oneFor } from '@/lib/oneFor';

import type { ServerContext } from '../context';
import { lookUp } from '../lookUp';

export const getSubscriptionByRoomId = lookUp((database, id) => database.find('subscriptions', id));

const asked = oneFor((_: ServerContext) => new Map<string, Promise<{ room: ServerRoom }>>());

/** What the server says of a room. Whoever asks while it is being asked hears the same answer. */
export function askRoom(context: ServerContext, rid: string): Promise<{ room: ServerRoom }> {
  const answers = asked(context);
  const answer = answers.get(rid) ?? context.client.getRoomInfo(rid).finally(() => answers.delete(rid));
  answers.set(rid, answer);
  return answer;
}

export type RoomSummary = Pick<ServerRoom, 'name' | 'fname' | 't' | 'teamId' | 'joinCodeRequired'> & {
  rid: string;
};

/** What is needed to open a room, also one that the user has not joined. */
export async function getRoomSummary(context: ServerContext, rid: string): Promise<RoomSummary> {
  const stored = await getSubscriptionByRoomId(context, rid);
  if (stored) return { rid, name: stored.name, fname: stored.fname, t: stored.t as RoomType };
  const { room } = await askRoom(context, rid);
  const { name, fname, t, teamId, joinCodeRequired } = room;
  return { rid, name, fname, t, teamId, joinCodeRequired };
}
