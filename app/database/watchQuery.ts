import type { Model, Query } from '@nozbe/watermelondb';

type Watcher<R> = { onRows(rows: R[]): void; onError(error: Error): void };

/**
 * Tells the rows of a query now and whenever the list changes, or one of the named columns in it. Unlike the library's own
 * observation it also tells when the rows can't be read.
 */
export function watchQuery<R extends Model>(
  query: Query<R>,
  columns: string[],
  { onRows, onError }: Watcher<R>,
): () => void {
  let isWatching = true;
  let isReading = false;
  let isOutdated = false;
  let told: unknown[] | undefined;

  async function read() {
    isOutdated = true;
    if (isReading) return;
    isReading = true;
    while (isOutdated && isWatching) {
      // However much changes meanwhile, one more read shows it.
      isOutdated = false;
      try {
        const rows = await query.fetch();
        const seen = rows.flatMap((row) => [row, ...columns.map((column) => row._getRaw(column))]);
        const isNew = told?.length !== seen.length || seen.some((value, index) => value !== told![index]);
        if (!isWatching || !isNew) continue;
        told = seen;
        onRows(rows);
      } catch (error) {
        told = undefined;
        if (isWatching) onError(error as Error);
      }
    }
    isReading = false;
  }

  const stop = query.collection.database.experimentalSubscribe(query.allTables, () => void read());
  void read();
  return () => {
    isWatching = false;
    stop();
  };
}
