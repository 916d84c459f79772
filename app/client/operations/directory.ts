import type { Read } from '@/lib/shapes';
import type { Transport } from '../types';
import { checked, readRooms, readUsers } from './shapes';
import type { Page, ServerRoom, ServerUser } from './types';

/** `usernames` are those found already, which the server leaves out. */
export const spotlight = async (
  transport: Transport,
  text: string,
  usernames: string[],
  { users, rooms }: { users: boolean; rooms: boolean },
) => {
  type Reply = { users?: unknown; rooms?: unknown } | null;
  const found = await transport.methodCallWrapper<Reply>('spotlight', text, usernames, { users, rooms });
  return { users: readUsers(found?.users) ?? [], rooms: readRooms(found?.rooms) ?? [] };
};

type DirectoryQuery = {
  query: { text: string; type: string; workspace: string };
  count: number;
  offset: number;
  sort: Record<string, 1 | -1>;
};

/** A user has a `username`, a room a type `t`: the query's `type` tells which of them come. */
export type DirectoryEntry = Partial<ServerUser> &
  Partial<ServerRoom> & { _id: string; federation?: { peer?: string } };

export const getDirectory = (transport: Transport, { query, count, offset, sort }: DirectoryQuery) =>
  transport.get<Page & { result: DirectoryEntry[] }>('directory', { query, count, offset, sort }).then(
    checked({
      result: (query.type === 'users' ? readUsers : readRooms) as Read<DirectoryEntry[]>,
    }),
  );
