import { readIdentified } from '@/lib/shapes';

import type { ServerContext } from '../context';
import { isEncryptedNow } from '../rooms/heardNow';
import { getSubscriptionByRoomId } from '../rooms/lookups';
import { nextSyncTime, unlessToCome } from '../syncTime';
import { isMessage } from './buildMessage';
import { storeMessages } from './storeMessages';

type Listed = { _id: string };

/** Stores what has changed in the list since it was last looked at. Answers all threads that are then stored. */
async function syncThreads(context: ServerContext, rid: string): Promise<Listed[]> {
  const room = await getSubscriptionByRoomId(context, rid);
  const since = unlessToCome(context, room?.lastThreadSync);
  if (!room || !since) return [];
  const { threads } = await context.client.getSyncThreadsList({ rid, updatedSince: since.toISOString() });
  const update = (threads.update ?? []).filter(isMessage);
  const remove = readIdentified(threads.remove) ?? [];
  const threadSyncTime = nextSyncTime(context, [...update, ...remove], since);
  await storeMessages(context, rid, { update, remove, only: 'heads', threadSyncTime });
  return (await room.threads.fetch()).map(({ id }) => ({ _id: id }));
}

/**
 * Stores a room's threads, page by page. A list that was looked at before is first brought up to date. With a text, only
 * threads that hold it are loaded.
 */
export function listThreads(context: ServerContext, rid: string, text?: string) {
  const seen = new Set<string>();
  /** How far the server's list has been gone through. */
  let position = 0;

  return async (offset: number, count: number): Promise<{ items: Listed[]; total: number }> => {
    if (!offset && !text) {
      const stored = await syncThreads(context, rid);
      stored.forEach(({ _id }) => seen.add(_id));
      if (stored.length) return { items: stored, total: Infinity };
    }
    // The server can't read an encrypted room, and is not to learn what is looked for in it.
    if (text && (await isEncryptedNow(context, rid))) return { items: [], total: 0 };
    for (;;) {
      const page = await context.client.getThreadsList({ rid, count, offset: position, text });
      const threads = page.threads.filter(isMessage);
      const threadSyncTime = text || seen.size ? undefined : nextSyncTime(context, threads);
      await storeMessages(context, rid, { update: threads, only: 'heads', threadSyncTime });
      position += page.threads.length;
      const isLast = page.threads.length < count;
      // Single threads are stored from when the room was read, so what is stored doesn't tell where the list goes on.
      const isNew = threads.some(({ _id }) => !seen.has(_id));
      threads.forEach(({ _id }) => seen.add(_id));
      if (isNew || isLast) return { items: threads, total: isLast ? 0 : Infinity };
    }
  };
}
