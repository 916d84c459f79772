/*
 * Lists the threads of a room, fetches their changes since a given time, and sets whether the user
 * follows or has read one. Only marking as read depends on the server's version, which is looked
 * up at the time of the call.
 */
import { compareServerVersion, methods } from '@/lib/serverVersion';
import type { Transport } from '../types';
import type { ServerMessage, Success } from './types';

type ThreadsPage = { rid: string; count: number; offset: number; text?: string };

/**
 * Sorted by `ts` downwards, so the newest threads are on the first page. An empty search `text` is
 * left out of the query.
 */
export const getThreadsList = (transport: Transport, { rid, count, offset, text }: ThreadsPage) =>
  transport.get<Success & { threads: ServerMessage[]; count: number }>('chat.getThreadsList', {
    rid,
    count,
    offset,
    sort: { ts: -1 },
    ...(text ? { text } : {}),
  });

type ThreadChanges = { update: ServerMessage[]; remove: { _id: string }[] };

/** `updatedSince` is an ISO 8601 text. */
export const getSyncThreadsList = (
  transport: Transport,
  { rid, updatedSince }: { rid: string; updatedSince: string },
) => transport.get<Success & { threads: ThreadChanges }>('chat.syncThreadsList', { rid, updatedSince });

export const toggleFollowMessage = (transport: Transport, mid: string, follow: boolean) =>
  transport.post<Success>(follow ? 'chat.followMessage' : 'chat.unfollowMessage', { mid });

/** Older servers keep no read state of threads. */
export const readThreads = async (transport: Transport, tmid: string): Promise<void> => {
  // 3.4.0 itself is included. On an older or unknown version nothing is sent and the promise still
  // resolves, so callers needn't check first.
  if (compareServerVersion(transport.environment.version(), '3.4.0', methods.greaterThanOrEqualTo)) {
    await transport.methodCallWrapper('readThreads', tmid);
  }
};
