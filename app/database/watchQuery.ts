import type { Model, Query } from '@nozbe/watermelondb';
import type { CollectionChangeSet } from '@nozbe/watermelondb/Collection';

import { createApplier } from './applyChanges';
import { findRecords } from './writing';

type Watcher<R> = { onRows(rows: R[]): void; onError(error: Error): void };

/** So many rows are read before others have their turn. */
const PART = 200;

/**
 * The records of a query of which most are in memory, where they are kept up to date: only their ids are read, which are a
 * small part of thousands of rows. The others follow in parts.
 */
async function fetchAgain<R extends Model>(query: Query<R>): Promise<R[]> {
  const ids = await query.fetchIds();
  const held = ids.map((id) => query.collection._cache.get(id));
  const missing = ids.filter((_, index) => !held[index]);
  const others = new Map<string, R>();
  for (let begin = 0; begin < missing.length; begin += PART) {
    const part = await findRecords(query.collection, missing.slice(begin, begin + PART));
    for (const [id, record] of part) others.set(id, record);
  }
  // One that went meanwhile is left out; the news of it has the list read once more.
  return ids.flatMap((id, index) => held[index] ?? others.get(id) ?? []);
}

/**
 * Tells the rows of a query now and whenever the list changes, or one of the named columns in it. Unlike the library's own
 * observation it also tells when the rows can't be read, and it reads them again only after changes whose outcome can't be
 * told without. The first rows of a long list come in parts too, with room for others' questions in between.
 */
export function watchQuery<R extends Model>(
  query: Query<R>,
  columns: string[],
  { onRows, onError }: Watcher<R>,
  isLong = false,
): () => void {
  const apply = createApplier(query, columns);
  let isWatching = true;
  let isReading = false;
  let isOutdated = false;
  let isKnown = isLong;
  /** As of the last change. */
  let current: R[] | undefined;
  let told: unknown[] | undefined;

  function tell(rows: R[]) {
    current = rows;
    const seen = rows.flatMap((row) => [row, ...columns.map((column) => row._getRaw(column))]);
    const isNew = told?.length !== seen.length || seen.some((value, index) => value !== told![index]);
    if (!isNew) return;
    told = seen;
    onRows(rows);
  }

  async function read() {
    isOutdated = true;
    if (isReading) return;
    isReading = true;
    while (isOutdated && isWatching) {
      // A write tells of each table by itself.
      await null;
      // However much changes meanwhile, one more read shows it.
      isOutdated = false;
      try {
        const rows = await (isKnown ? fetchAgain(query) : query.fetch());
        isKnown = true;
        if (isWatching) tell(rows);
      } catch (error) {
        current = undefined;
        told = undefined;
        if (isWatching) onError(error as Error);
      }
    }
    isReading = false;
  }

  function hear(changes: CollectionChangeSet<R>) {
    const rows = current && !isReading ? apply(current, changes) : undefined;
    if (!rows) void read();
    else if (rows !== current) tell(rows);
  }

  const { database } = query.collection;
  const following = query.allTables.map((table) =>
    database.get<R>(table).changes.subscribe((changes) => hear(changes)),
  );
  void read();
  return () => {
    isWatching = false;
    following.forEach((each) => each.unsubscribe());
  };
}
