import { Q } from '@nozbe/watermelondb';

import { getUidDirectMessage, isGroupChat } from '@/lib/rooms';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import type { ServerContext } from '../context';
import { askForPerson } from '../people/people';
import type { RoomItem } from './goRoom';

/** Someone to talk to. By then the user name may be another one's: it counts only where nothing else is known. */
export type Partner = { _id?: string; username?: string; name?: string };

/** The conversation with one person, begun if there is none. */
export async function findConversation(context: ServerContext, partner: Partner): Promise<RoomItem> {
  const ownId = getUserSelector(store.getState()).id;
  const stored = await context.database.get('subscriptions').query(Q.where('t', 'd')).fetch();
  const known = stored.find(
    (room) =>
      !isGroupChat(room) &&
      (partner._id ? getUidDirectMessage(room, ownId) === partner._id : room.name === partner.username),
  );
  if (known) return known;
  const { username, name } = partner._id ? await askForPerson(context, partner._id) : partner;
  const { room } = await context.client.createDirectMessage(username!);
  return { ...room, name: username, fname: name };
}
