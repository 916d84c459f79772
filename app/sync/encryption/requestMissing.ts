import { Q } from '@nozbe/watermelondb';

import { logError } from '@/lib/log';
import { store } from '@/store';

import type { ServerContext } from '../context';

/** One request reaches the members of all rooms concerned. The room that is open asks more often, by itself. */
const REQUEST_EVERY = 30_000;

const isMissing = [
  Q.where('encrypted', true),
  Q.where('e2e_key_id', Q.notEq(null)),
  Q.where('e2e_key', null),
  Q.where('former_e2e_key', null),
];

async function requestMissing({ client, database }: ServerContext) {
  const count = await database
    .get('subscriptions')
    .query(...isMissing)
    .fetchCount();
  if (count) await client.e2eRequestSubscriptionKeys();
}

/**
 * Asks for the keys that the server has no copy of until the answer is called, since whoever holds them may not have been there
 * the last time. The list is to show what was written, also in rooms that nobody opens here.
 */
export function requestRegularly(context: ServerContext): () => void {
  let isAsking = false;
  const timer = setInterval(() => {
    // Without a connection a request is held back until there is one.
    if (isAsking || !store.getState().app.foreground) return;
    isAsking = true;
    void requestMissing(context)
      .catch(logError)
      .finally(() => (isAsking = false));
  }, REQUEST_EVERY);
  return () => clearInterval(timer);
}
