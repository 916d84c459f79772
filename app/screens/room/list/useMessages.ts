import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';

import { useQuery } from '@/database';
import { logError } from '@/lib/log';
import type { ServerContext } from '@/sync/context';

import {
  findNewerEdge,
  findOlderEdge,
  isShown,
  type ListedMessage,
  messagesBetween,
  type Range,
  type Shown,
} from './messageQueries';

const PAGE = 50;
/** What is far above the newest messages is not kept up for a reader who has come back to them. */
const MOST_AT_END = 6 * PAGE;
/** The server puts its own time in place of the device's. What it refuses is told. */
const COLUMNS = ['ts', 'status'];
/** Later than any message, also by a clock that runs fast. */
const LATEST = Number.MAX_SAFE_INTEGER;

/** A stretch of the history that grows as the user scrolls. Each jump begins a new one. */
type Stretch = Range & {
  number: number;
  /** The message jumped to. */
  target?: string;
};

const NO_STRETCH = { number: 0, from: 0 };

export type Messages = {
  /** From the oldest to the newest; undefined while the first ones are being read. */
  rows?: ListedMessage[];
  stretch: Pick<Stretch, 'number' | 'target' | 'from'>;
  /** Whether the rows end with the newest message there is. */
  isLive: boolean;
  /** Whether another stretch is about to take the place of this one. */
  isLeaving(): boolean;
  showOlder(): void;
  showNewer(): void;
  /** For a reader at the end: keeps only the last pages. */
  forgetOlder(): void;
  /** Shows messages that are still being written to the database, until the answer is called or they are stored. */
  showNow(rows: ListedMessage[]): () => void;
  /** Goes back to the newest messages. */
  showNewest(): void;
  /** Shows the history around a stored message. */
  showAround(message: { id: string; ts: Date }): Promise<void>;
};

/** The stored messages of a room or thread, a stretch at a time, and always as they are now. */
export function useMessages({ database }: Pick<ServerContext, 'database'>, wanted: Shown): Messages {
  const key = JSON.stringify(wanted);
  const shown = useMemo<Shown>(() => JSON.parse(key), [key]);
  const [stretch, setStretch] = useState<Stretch>();
  const isGrowing = useRef(false);
  const begun = useRef(0);

  const begin = useCallback(async (find: () => Promise<Range & { target?: string }>) => {
    const number = ++begun.current;
    try {
      const range = await find();
      if (number === begun.current) setStretch({ number, ...range });
    } catch (error) {
      logError(error);
    }
  }, []);

  const grow = useCallback(
    async (find: (stretch: Stretch) => Promise<Partial<Range>>) => {
      if (!stretch || isGrowing.current) return;
      isGrowing.current = true;
      try {
        const change = await find(stretch);
        setStretch((current) => (current?.number === stretch.number ? { ...current, ...change } : current));
      } catch (error) {
        logError(error);
      }
      isGrowing.current = false;
    },
    [stretch],
  );

  const showNewest = () =>
    void begin(async () => ({ from: await findOlderEdge(database, shown, LATEST, PAGE) }));
  const place = `${shown.rid} ${shown.tmid}`;
  const onOpen = useEffectEvent(showNewest);
  // Which kinds of messages the room hides may be told later, or be changed by others: its reader stays where they are.
  useEffect(() => onOpen(), [database, place]);

  const { rows } = useQuery(stretch && messagesBetween(database, shown, stretch), {
    subject: `${place} ${stretch?.number}`,
    columns: COLUMNS,
  });

  const [arriving, setArriving] = useState<ListedMessage[]>([]);
  const isLive = stretch?.to === undefined;
  const stored = useMemo(() => new Set(rows), [rows]);
  // Whatever came into the list has arrived, and may leave it again.
  if (arriving.some((row) => stored.has(row))) setArriving(arriving.filter((row) => !stored.has(row)));
  const all = useMemo(
    () =>
      rows && arriving.length && isLive ? [...rows, ...arriving.filter((row) => !stored.has(row))] : rows,
    [rows, arriving, isLive, stored],
  );

  return {
    rows: all,
    showNow: (rows) => {
      setArriving((current) => [...current, ...rows.filter((row) => isShown(row, shown))]);
      return () => setArriving((current) => current.filter((row) => !rows.includes(row)));
    },
    stretch: stretch ?? NO_STRETCH,
    isLive,
    isLeaving: () => stretch?.number !== begun.current,
    showNewest,
    showOlder: () => {
      if (!stretch?.from) return;
      void grow(async ({ from }) => ({ from: await findOlderEdge(database, shown, from, PAGE) }));
    },
    showNewer: () => {
      if (stretch?.to === undefined) return;
      void grow(async ({ to }) => ({ to: await findNewerEdge(database, shown, to!, PAGE) }));
    },
    forgetOlder: () => {
      if (!stretch || stretch.to !== undefined || !rows || rows.length <= MOST_AT_END) return;
      const from = rows.at(-2 * PAGE)!.ts.getTime();
      setStretch((current) => (current?.number === stretch.number ? { ...current, from } : current));
    },
    showAround: ({ id, ts }) =>
      begin(async () => ({
        from: await findOlderEdge(database, shown, ts.getTime(), PAGE),
        to: await findNewerEdge(database, shown, ts.getTime(), PAGE),
        target: id,
      })),
  };
}
