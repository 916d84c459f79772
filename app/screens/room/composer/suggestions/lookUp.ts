/*
 * Turns a trigger, the kind of sign and the keyword behind it, into suggestions of one shape.
 * Emojis and commands come from the device alone. People and rooms go through the same filters and
 * the same conversion whether they are searched for here or with the server too, so the second
 * answer can take the place of the first.
 */
import { Q } from '@nozbe/watermelondb';

import { beginsWithText } from '@/database';
import { searchEmojis } from '@/screens/message/emoji';
import type { ServerContext } from '@/sync/context';
import { localSearch, search, type SearchResult } from '@/sync/rooms/search';

import {
  MENTIONS_TRACKING_TYPE_COMMANDS,
  MENTIONS_TRACKING_TYPE_EMOJIS,
  MENTIONS_TRACKING_TYPE_USERS,
  type Trigger,
} from './trigger';

/** `chosen` is what is written behind the sign. */
export type Suggestion = { key: string; chosen: string } & (
  | { kind: 'all' }
  | { kind: 'place'; label: string; room: Pick<SearchResult, 'rid' | 't'> & { avatarETag?: string | null } }
  | { kind: 'emoji'; name: string }
  | { kind: 'command' }
);

export const MENTIONS_COUNT_TO_DISPLAY = 4;

const ALL = 'all';

/**
 * Whatever isn't a search for users counts as one for rooms, so emojis and commands must be sorted
 * out before this.
 */
const filters = ({ type, keyword }: Trigger) => {
  const filterUsers = type === MENTIONS_TRACKING_TYPE_USERS;
  return { text: keyword, filterUsers, filterRooms: !filterUsers };
};

function toSuggestions({ type, keyword }: Trigger, found: SearchResult[]): Suggestion[] {
  const forUsers = type === MENTIONS_TRACKING_TYPE_USERS;
  const places = found
    // A talk among a few has no name to call it by.
    .filter(({ t }) => forUsers || t !== 'd')
    .map((room): Suggestion => {
      // A person is written by username, a room by name. An empty one falls through to the next,
      // and what ends up with nothing to write is dropped below.
      const chosen = ('username' in room && room.username) || room.name || '';
      return { key: room.rid, chosen, kind: 'place', label: room.fname || room.name || chosen, room };
    })
    .filter(({ chosen }) => chosen);
  // Offered while the keyword is a part of `all`: for nothing typed yet, `a` or `ll`, but not for
  // `alla`. It stands first.
  return forUsers && ALL.includes(keyword) ? [{ key: ALL, chosen: ALL, kind: 'all' }, ...places] : places;
}

async function findEmojis({ database }: ServerContext, keyword: string): Promise<Suggestion[]> {
  const custom = await database
    .get('custom_emojis')
    .query(beginsWithText('name', keyword), Q.take(MENTIONS_COUNT_TO_DISPLAY))
    .fetch();
  // A record without a name gives an empty list here, which `flatMap` leaves out.
  const names = custom.flatMap(({ name }) => name ?? []);
  // Custom emojis come first, and the set drops a name found in both. Up to 4 + 4 names are cut to
  // 4 again. The closing colon belongs to `chosen`, as only the opening one is there already.
  return [...new Set([...names, ...searchEmojis(keyword.toLowerCase(), MENTIONS_COUNT_TO_DISPLAY)])]
    .slice(0, MENTIONS_COUNT_TO_DISPLAY)
    .map((name) => ({ key: name, chosen: `${name}:`, kind: 'emoji', name }));
}

/**
 * The id of a command is its name, so the ids are enough and no records are built. Unlike emojis,
 * these aren't limited in number.
 */
async function findCommands({ database }: ServerContext, keyword: string): Promise<Suggestion[]> {
  const ids = await database
    .get('slash_commands')
    .query(beginsWithText('id', keyword), Q.sortBy('id'))
    .fetchIds();
  return ids.map((id) => ({ key: id, chosen: id, kind: 'command' }));
}

/** What the device knows. */
export async function lookUpHere(context: ServerContext, trigger: Trigger): Promise<Suggestion[]> {
  if (trigger.type === MENTIONS_TRACKING_TYPE_EMOJIS) return findEmojis(context, trigger.keyword);
  if (trigger.type === MENTIONS_TRACKING_TYPE_COMMANDS) return findCommands(context, trigger.keyword);
  return toSuggestions(trigger, await localSearch(context, filters(trigger)));
}

/**
 * To be asked before `lookUpEverywhere`, which doesn't check the type itself and would search for
 * rooms with the keyword of an emoji.
 */
export const isKnownToServer = ({ type }: Trigger) =>
  type !== MENTIONS_TRACKING_TYPE_EMOJIS && type !== MENTIONS_TRACKING_TYPE_COMMANDS;

/** The same people or rooms, and behind them those that only the server knows: of an encrypted room, its members. */
export const lookUpEverywhere = async (context: ServerContext, trigger: Trigger, secretRoom?: string) =>
  toSuggestions(trigger, await search(context, { ...filters(trigger), secretRoom }));
