import { readIdentified } from '@/lib/shapes';

import type { ServerContext } from '../context';

/** By which the device's clock may be ahead of the server's. */
const CLOCKS_DIFFER = 600_000;

/** Further texts wait for the answer, as for one to the text before them. */
const LIMIT = 20_000;

/**
 * Asks which messages of a room were deleted since then. Whoever sends one again has to know: the server may have had it, and
 * it would come back for everyone.
 */
export async function askDeleted({ client }: ServerContext, rid: string, since: number): Promise<string[]> {
  const lastUpdate = new Date(since - CLOCKS_DIFFER).toISOString();
  const { result } = await client.get<{ result?: { deleted?: unknown } }>(
    'chat.syncMessages',
    { roomId: rid, lastUpdate },
    LIMIT,
  );
  return (readIdentified(result?.deleted) ?? []).map(({ _id }) => _id);
}
