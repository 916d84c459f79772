/*
 * Finds people and rooms by a piece of their name, for look-ups while typing and for the
 * directory, and gives out users by id. The look-ups share people and publicRooms, which go
 * through all records; each call then drops what its caller excludes, and only after that cuts the
 * list to its length. Users leave through publicRecord in all of these calls.
 */
import { CallError } from '../calls/errors';
import { asRecord, queryRecord } from '../calls/params';
import type { Room, User } from '../workspace/types';
import { publicRecord } from '../workspace/user-records';
import type { Workspace } from '../workspace/workspace';
import { page } from './paging';
import type { Services } from './services';

/** Of people and of rooms, in one look-up while typing. */
const FEW = 5;

export function addFinding({ calls }: Services) {
  /** People, and public rooms that the caller has not joined. */
  calls.method('spotlight', ({ workspace, user }, text, known, wanted) => {
    // Both kinds are searched unless the request turns one off.
    const { users = true, rooms = true } = asRecord(wanted);
    const left = Array.isArray(known) ? known : [];
    const term = String(text ?? '').trim();
    return {
      users: users
        ? people(workspace, term)
            .filter(({ username }) => !left.includes(username))
            .slice(0, FEW)
            .map(publicRecord)
        : [],
      rooms: rooms
        ? publicRooms(workspace, term)
            .filter(({ _id }) => !workspace.rooms.membership(_id, user._id))
            .slice(0, FEW)
            .map(({ _id, t, name, fname, lastMessage, teamMain }) => ({
              _id,
              t,
              name,
              fname,
              lastMessage,
              teamMain,
            }))
        : [],
    };
  });

  calls.rest('GET users.autocomplete', ({ workspace, query }) => {
    const { term, exceptions, conditions } = queryRecord(query, 'selector');
    // Exceptions may be plain names or records with a username.
    const left = Array.isArray(exceptions) ? exceptions.map((name) => asRecord(name).username ?? name) : [];
    const found = people(workspace, String(term ?? '')).filter(
      (user) => !left.includes(user.username) && meets(user, asRecord(conditions)),
    );
    return { items: found.slice(0, 2 * FEW).map(publicRecord) };
  });

  calls.rest('GET directory', ({ workspace, user, query }) => {
    const { text, type } = queryRecord(query, 'query');
    const found = search(workspace, user, String(type), String(text ?? '').trim());
    // Only the first field of the sort counts. Without one the order of the records stays.
    const [[field, direction] = []] = Object.entries(queryRecord(query, 'sort'));
    // Sorting comes before paging, as otherwise each page would be in order only within itself.
    const { part, ...numbers } = page(field ? sorted(found, field, direction) : found, query);
    return { result: part, ...numbers };
  });

  calls.rest('GET userinfo.by.ids', ({ workspace, query }) => {
    const ids = (query.get('ids') ?? '').split(',');
    return { users: ids.flatMap((id) => workspace.users.get(id) ?? []).map(publicRecord) };
  });
}

/** Each condition is a value that a field has, or one that it must not have. */
const meets = (user: User, conditions: Record<string, unknown>) =>
  Object.entries(conditions).every(([field, wanted]) => {
    // With { name: 'A' } the field has to equal 'A'; with { name: { $ne: 'A' } } it may be
    // anything else, also missing. Values are compared strictly, so the text 'true' does not match
    // true.
    const value = user[field as keyof User];
    const { $ne: unwanted } = asRecord(wanted);
    return unwanted === undefined ? value === wanted : value !== unwanted;
  });

function search(workspace: Workspace, user: User, type: string, text: string): Record<string, unknown>[] {
  if (type === 'users') return people(workspace, text).map(publicRecord);
  if (type !== 'channels' && type !== 'teams') {
    throw new CallError('error-invalid-params', 'The type is one of users, channels, teams');
  }
  const isTeams = type === 'teams';
  // Private teams are found only by their members; publicRooms leaves them out.
  const own = isTeams ? ownTeams(workspace, user, text) : [];
  // A public team that the user has joined is in both lists. The Set drops the second one, which
  // relies on both lists holding the same object.
  return [...new Set([...publicRooms(workspace, text), ...own])]
    .filter(({ teamMain = false }) => teamMain === isTeams)
    .map((room) => ({ ...room }));
}

/**
 * Case does not matter, and an empty text matches every name that is there.
 */
const contains = (text: string, ...names: (string | undefined)[]) =>
  names.some((name) => name?.toLowerCase().includes(text.toLowerCase()));

const people = ({ users }: Workspace, text: string): User[] =>
  users.all().filter(({ username, name }) => username && contains(text, username, name));

/**
 * Discussions are left out even when they are public.
 */
const publicRooms = ({ rooms }: Workspace, text: string): Room[] =>
  rooms.all().filter(({ t, prid, name, fname }) => t === 'c' && !prid && contains(text, name, fname));

/** Private ones among them. */
const ownTeams = ({ rooms }: Workspace, user: User, text: string): Room[] =>
  rooms
    .subscriptionsOf(user._id)
    .flatMap(({ rid }) => rooms.get(rid) ?? [])
    .filter(({ teamMain, name, fname }) => teamMain && contains(text, name, fname));

/**
 * Numbers are compared as numbers, all else as text, with a missing value as an empty one. Only
 * the number -1 turns the order round: for 3 and 10 it gives -1 * (3 - 10) = 7, so 10 comes first.
 * The list is sorted in place, so it has to be the caller's own.
 */
function sorted(found: Record<string, unknown>[], field: string, direction: unknown) {
  const sign = direction === -1 ? -1 : 1;
  return found.sort((a, b) => {
    const [one, other] = [a[field], b[field]];
    if (typeof one === 'number' && typeof other === 'number') return sign * (one - other);
    return sign * String(one ?? '').localeCompare(String(other ?? ''));
  });
}
