import { Q } from '@nozbe/watermelondb';

import type { ServerRoom, ServerUser } from '@/client/operations/types';
import { equalsText, holdsText, type LastMessage, readLastMessage, SubscriptionRecord } from '@/database';
import { isGroupChat } from '@/lib/rooms';
import { createSearch } from '@/lib/searchText';

import type { ServerContext } from '../context';

type Query = {
  text: string;
  /** People, and the conversations with one of them. */
  filterUsers?: boolean;
  filterRooms?: boolean;
  /** An encrypted room that the text is written in. The server must not read it, and is asked for the members instead. */
  secretRoom?: string;
};

type LocalRoom = Pick<
  SubscriptionRecord,
  'rid' | 'name' | 'fname' | 'avatarETag' | 't' | 'prid' | 'encrypted'
> &
  Partial<Pick<SubscriptionRecord, 'lastMessage' | 'teamId' | 'teamMain' | 'uids' | 'usernames'>>;

type FoundUser = ServerUser & { rid: string; name: string; fname: string; t: 'd'; search: true };
type FoundRoom = Omit<ServerRoom, 'lastMessage'> & { rid: string; lastMessage?: LastMessage; search: true };

/** A room at hand, or with `search` a person or room that only the server knows. */
export type SearchResult = (LocalRoom & { search?: undefined }) | FoundUser | FoundRoom;

/** The name by which the server knows the person that a result stands for. */
export const findUsername = (result: { name?: string; username?: string }) =>
  result.username ?? result.name ?? '';

const ENOUGH = 7;
const MOST_MEMBERS = 500;

const isWithPerson = (room: SubscriptionRecord) => room.t === 'd' && !isGroupChat(room);

const toResult = (room: SubscriptionRecord): LocalRoom => ({
  rid: room.rid,
  name: room.name,
  fname: room.fname,
  avatarETag: room.avatarETag,
  t: room.t,
  prid: room.prid,
  teamMain: room.teamMain,
  encrypted: room.encrypted,
  lastMessage: room.lastMessage,
  uids: room.uids,
  usernames: room.usernames,
  ...(room.teamId ? { teamId: room.teamId } : {}),
});

/** The rooms at hand whose name holds the text, the latest first. Before them come those that are called just so. */
export async function localSearch(
  { database }: ServerContext,
  { text, filterUsers = true, filterRooms = true }: Query,
): Promise<LocalRoom[]> {
  const typed = text.trim();
  const takesAll = filterUsers === filterRooms;
  const find = (condition: typeof holdsText) =>
    database
      .get('subscriptions')
      .query(
        condition(['name', 'fname'], typed),
        Q.sortBy('room_updated_at', Q.desc),
        ...(takesAll ? [Q.take(ENOUGH)] : []),
      )
      .fetch();
  const found = await Promise.all([typed ? find(equalsText) : [], find(holdsText)]);
  return [...new Set(found.flat())]
    .filter((room) => takesAll || isWithPerson(room) === filterUsers)
    .slice(0, ENOUGH)
    .map(toResult);
}

async function findMembers({ client }: ServerContext, rid: string, text: string) {
  const { records } = await client.getRoomMembers(rid, true, 0, MOST_MEMBERS);
  const isFound = createSearch(text);
  return records.filter(({ username, name }) => isFound(username) || isFound(name ?? ''));
}

async function askServer(context: ServerContext, { text, secretRoom, ...query }: Query, known: string[]) {
  const { filterUsers = true, filterRooms = true } = query;
  if (!secretRoom) return context.client.spotlight(text, known, { users: filterUsers, rooms: filterRooms });
  return { users: filterUsers ? await findMembers(context, secretRoom, text) : [], rooms: [] };
}

let stopWaiting: (() => void) | undefined;

/**
 * The rooms at hand first, then people and rooms from the server if those are few. A newer search ends the wait for the
 * server, as does its failure: the answer is then what was at hand. Where that is nothing, the failure is the answer, which
 * must not pass for "nobody found". Who has looked for what is at hand already passes it on.
 */
export async function search(
  context: ServerContext,
  query: Query,
  atHand = localSearch(context, query),
): Promise<SearchResult[]> {
  const { filterUsers = true, filterRooms = true } = query;
  const text = query.text.trim();
  stopWaiting?.();
  const isSuperseded = new Promise<undefined>((resolve) => (stopWaiting = () => resolve(undefined)));

  const local = await atHand;
  if (local.length >= ENOUGH) return local;

  const names = local.map(({ name }) => name);
  const asked = askServer(context, { ...query, text }, names);
  const answer = await Promise.race([
    isSuperseded,
    asked.catch((error) => {
      if (!local.length) throw error;
    }),
  ]);
  if (!answer) return local;

  const results = new Map<string, SearchResult>(local.map((room) => [room.rid, room]));
  if (filterUsers) {
    for (const user of answer.users ?? []) {
      if (names.includes(user.username) || results.has(user.username)) continue;
      const name = user.name || user.username;
      results.set(user.username, { ...user, rid: user.username, name, fname: name, t: 'd', search: true });
    }
  }
  if (filterRooms) {
    for (const room of answer.rooms ?? []) {
      if (!results.has(room._id))
        results.set(room._id, {
          ...room,
          rid: room._id,
          lastMessage: readLastMessage(room.lastMessage),
          search: true,
        });
    }
  }
  return [...results.values()];
}
