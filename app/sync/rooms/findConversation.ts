import { Q } from '@nozbe/watermelondb';

import type { ServerUser } from '@/client/operations/types';
import { isGroupChat } from '@/lib/rooms';

import type { ServerContext } from '../context';
import type { RoomItem } from './goRoom';

/** The conversation with one person, begun if there is none. */
export async function findConversation(
  { client, database }: ServerContext,
  { username, name }: Pick<ServerUser, 'username' | 'name'>,
): Promise<RoomItem> {
  const stored = await database
    .get('subscriptions')
    // A channel may have the name of a person.
    .query(Q.where('t', 'd'), Q.where('name', username))
    .fetch();
  const known = stored.find((room) => !isGroupChat(room));
  if (known) return known;
  const { room } = await client.createDirectMessage(username);
  return { ...room, name: username, fname: name };
}
