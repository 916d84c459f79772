import type { Model, Query } from '@nozbe/watermelondb';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';

import { OfflineRecord } from './OfflineRecord';
import { recordVersion } from './recordVersion';
import { watchQuery } from './watchQuery';

type Options = {
  /** Columns whose changes count too; without them only records that come, go or move do. */
  columns?: string[];
  /**
   * While it stays the same, the rows of the former query stand until those of the new one are there, as when a list
   * grows or a search goes on. By default that is so as long as the conditions are the same.
   */
  subject?: string;
  /** Thousands of rows may have to be read, which nobody else should wait for. */
  isLong?: boolean;
};

type Rows<R> = {
  /** Undefined while the first rows are being read. */
  rows?: R[];
  /** The rows could not be read. */
  error?: Error;
};

const NOTHING = {};

/** The records that a query finds, at any time. The query may be made anew with each drawing. */
export function useQuery<R extends Model>(
  query: Query<R> | null | undefined,
  { columns = [], subject, isLong }: Options = {},
): Rows<R> {
  const place = query && [query.collection.database.adapter.dbName, query.table];
  const key = query ? JSON.stringify([place, query.description, columns, subject]) : '';
  const about = query ? JSON.stringify([place, subject ?? query.description.where]) : '';

  const [watched, setWatched] = useState({ key, about, query, columns, isLong });
  if (watched.key !== key) setWatched({ key, about, query, columns, isLong });

  const [result, setResult] = useState<Rows<R> & { about: string }>({ about: '' });
  useEffect(() => {
    const { query, columns, about, isLong } = watched;
    if (!query) return;
    const watcher = {
      onRows: (rows: R[]) => setResult({ about, rows }),
      onError: (error: Error) =>
        setResult((last) => ({ about, rows: last.about === about ? last.rows : undefined, error })),
    };
    return watchQuery(query, columns, watcher, isLong);
  }, [watched]);

  return result.about === about ? result : NOTHING;
}

/** Draws anew whenever the record changes. */
export function useRecord<R extends Model | undefined>(record: R): R {
  const subscribe = useCallback(
    (onChange: () => void) => record?.experimentalSubscribe(onChange) ?? (() => {}),
    [record],
  );
  useSyncExternalStore(subscribe, () => record && recordVersion(record));
  return record;
}

/** Whether a record has gone since it was found. Draws anew whenever it changes; what was never stored doesn't. */
export const useIsGone = (item: object): boolean =>
  Boolean(useRecord(item instanceof OfflineRecord ? item : undefined)?.isGone);
