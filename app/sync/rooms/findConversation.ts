import { Q } from '@nozbe/watermelondb';

import { getUidDirectMessage, isGroupChat } from '@/lib/rooms';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import type { ServerContext } from '../context';
import { askForPerson } from '../people/people';
import type { RoomItem } from './goRoom';

/** Someone to talk to. By then the user name may be another one's: it counts only where nothing else is known. */
export type Partner = { _id?: string; username?: string; name?: string };

/** The conversation that there is with one person, also where it is hidden. */
export async function findStoredConversation({ database }: ServerContext, { _id, username }: Partner) {
  const ownId = getUserSelector(store.getState()).id;
  const stored = await database.get('subscriptions').query(Q.where('t', 'd')).fetch();
  return stored.find(
    (room) => !isGroupChat(room) && (_id ? getUidDirectMessage(room, ownId) === _id : room.name === username),
  );
}

/** The conversation with one person, begun if there is none. */
export async function findConversation(context: ServerContext, partner: Partner): Promise<RoomItem> {
  const known = await findStoredConversation(context, partner);
  if (known) return known;
  const { username, name } = partner._id ? await askForPerson(context, partner._id) : partner;
  const { room } = await context.client.createDirectMessage(username!);
  return { ...room, name: username, fname: name };
}
