import { readIdentified } from '@/lib/shapes';

import type { ServerContext } from '../context';
import { getNews } from './MessageNews';

/** By which the device's clock, or that of a gateway, may be ahead of the server's. */
const CLOCKS_DIFFER = 600_000;
/** The same among those of one server, which may run on several machines. */
const CLOCKS_AGREE = 30_000;

/** Further texts wait for the answer, as for one to the text before them. */
const LIMIT = 20_000;

/**
 * A time by the server's clock, at which what is sent from now on can't have arrived yet. Its messages tell that clock, as long
 * as some have come lately; the date of its answers may be a gateway's.
 */
export function beforeNow(context: ServerContext) {
  const now = context.client.serverTime();
  return Math.max(Math.min(getNews(context).latest, now) - CLOCKS_AGREE, now - CLOCKS_DIFFER);
}

/** The same for what was sent since a time by the device's clock, in this run of the app or another. */
export const beforeThen = (time: number) => time - CLOCKS_DIFFER;

/**
 * Asks which messages of a room were deleted since then. Whoever sends one again has to know: the server may have had it, and
 * it would come back for everyone.
 */
export async function askDeleted({ client }: ServerContext, rid: string, since: number): Promise<string[]> {
  const lastUpdate = new Date(since).toISOString();
  const { result } = await client.get<{ result?: { deleted?: unknown } }>(
    'chat.syncMessages',
    { roomId: rid, lastUpdate },
    LIMIT,
  );
  return (readIdentified(result?.deleted) ?? []).map(({ _id }) => _id);
}
