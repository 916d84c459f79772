import { useState } from 'react';

import type { ListEntry } from './entries';

/** About what fills a screen. People who write to each other never get there. */
const MOST_AT_ONCE = 12;

function countNew(entries: ListEntry[], before: ListEntry[]): number {
  const last = before.at(-1)?.key;
  const place = entries.findLastIndex(({ key }) => key === last);
  return place < 0 ? 0 : entries.length - 1 - place;
}

/**
 * Whether more rows than a screen holds have just come below, until it is said that this is over. A list that takes them
 * in and goes to their end at once keeps a pressed key waiting for both.
 */
export function useFlood(entries: ListEntry[] | undefined) {
  const [seen, setSeen] = useState({ entries, isFlood: false });
  if (seen.entries !== entries) {
    setSeen({ entries, isFlood: countNew(entries ?? [], seen.entries ?? []) > MOST_AT_ONCE });
  }
  return { isFlood: seen.isFlood, endFlood: () => setSeen({ entries, isFlood: false }) };
}
