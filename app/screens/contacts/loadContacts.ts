import { Q } from '@nozbe/watermelondb';

import type { RoomType, ServerRoom, ServerUser } from '@/client/operations/types';
import i18n from '@/i18n';
import { logError } from '@/lib/log';
import { getRoomAvatar, isGroupChat } from '@/lib/rooms';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';
import type { ServerContext } from '@/sync/context';

export type ContactKind = 'users' | 'teams' | 'channels';

/** A conversation, group or project group as it is listed. */
export type Contact = {
  rid: string;
  /** How the user knows it. */
  title: string;
  room: ServerRoom;
  /** Of the people in a conversation. */
  accounts?: string[];
  /** Names the picture. */
  avatar?: string;
  description?: string;
  rightLabel?: string;
  testID: string;
};

type Self = { id?: string; username?: string };

/** The people of a conversation apart from the user; none where the user talks to no one else. */
function describePeople(room: ServerRoom, self: Self, users: Map<string, ServerUser>): Contact | undefined {
  const others = (room.uids ?? []).filter((uid) => uid !== self.id);
  const partner = others.at(-1);
  if (partner === undefined) return undefined;

  const found = others.flatMap((uid) => users.get(uid) ?? []);
  const isKnown = found.length === others.length;
  // The room itself tells at least the account names.
  const accounts = isKnown
    ? found.map(({ username }) => username ?? '')
    : (room.usernames ?? []).filter((username) => username !== self.username);
  const names = accounts.map(
    (account) => found.find(({ username }) => username === account)?.name || account,
  );
  return {
    rid: room._id,
    // The room remembers what those were called whose accounts are gone.
    title: (!isKnown && room.fname?.split(', ').join('、')) || names.join('、'),
    room,
    accounts,
    avatar: isGroupChat(room) ? getRoomAvatar(room) : accounts[0],
    description: `Halvora号:${accounts.join('、')}`,
    testID: `contactItem-item-${partner.toLowerCase()}`,
  };
}

function describeGroup(room: ServerRoom): Contact {
  const title = room.fname || room.name || '';
  return {
    rid: room._id,
    title,
    room,
    avatar: room.name,
    description: room.topic,
    rightLabel: room.usersCount === undefined ? undefined : i18n.t('N_users', { n: room.usersCount }),
    testID: `directory-view-item-${title.toLowerCase()}`,
  };
}

const ROOM_TYPES = { users: 'direct', teams: 'team', channels: 'channel' } as const;
const PAGE = 15;

/** The liveliest of the user's rooms of one kind. The directory finds the others. */
export async function loadContacts({ client }: ServerContext, kind: ContactKind) {
  const self = getUserSelector(store.getState());
  const { rooms, isPartial } = await client.getUserRooms(ROOM_TYPES[kind], 0, PAGE);
  if (kind !== 'users') return { contacts: rooms.map(describeGroup), isPartial };

  const people = new Set(rooms.flatMap(({ uids }) => uids ?? []));
  people.delete(self.id ?? '');
  const users = people.size
    ? await client.getUserInfoByIds([...people].join(',')).catch((error) => {
        logError(error);
        return [];
      })
    : [];
  const byId = new Map(users.map((user) => [user._id, user]));
  return { contacts: rooms.flatMap((room) => describePeople(room, self, byId) ?? []), isPartial };
}

const STORED = {
  users: [Q.where('t', 'd')],
  teams: [Q.where('team_main', true)],
  channels: [Q.where('t', Q.oneOf(['c', 'p'])), Q.where('prid', null), Q.where('team_main', Q.notEq(true))],
};

/** The same as far as the device knows it: nothing where it knows none. */
export async function recallContacts({ database }: ServerContext, kind: ContactKind) {
  const self = getUserSelector(store.getState());
  const records = await database
    .get('subscriptions')
    .query(...STORED[kind], Q.sortBy('room_updated_at', Q.desc), Q.take(PAGE))
    .fetch();
  const contacts = records.flatMap((record): Contact[] => {
    const { id, name, fname, uids, usernames, ro } = record;
    const room: ServerRoom = {
      ...{ _id: id, t: record.t as RoomType, name, fname, uids, usernames, ro },
      topic: record.topic ?? undefined,
      teamMain: record.teamMain ?? undefined,
    };
    if (kind !== 'users') return [describeGroup(room)];
    const people = describePeople(room, self, new Map());
    return people ? [{ ...people, title: fname?.replaceAll(', ', '、') || people.title }] : [];
  });
  return contacts.length ? { contacts, isPartial: records.length === PAGE } : undefined;
}
