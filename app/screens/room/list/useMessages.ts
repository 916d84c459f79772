import { useCallback, useEffect, useMemo, useRef, useState } from 'react';

import { useQuery } from '@/database';
import { logError } from '@/lib/log';
import type { ServerContext } from '@/sync/context';

import {
  findNewerEdge,
  findOlderEdge,
  type ListedMessage,
  messagesBetween,
  type Range,
  type Shown,
} from './messageQueries';

const PAGE = 50;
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
  showOlder(): void;
  showNewer(): void;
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

  const showNewest = useCallback(
    () => void begin(async () => ({ from: await findOlderEdge(database, shown, LATEST, PAGE) })),
    [begin, database, shown],
  );
  useEffect(showNewest, [showNewest]);

  const { rows } = useQuery(stretch && messagesBetween(database, shown, stretch), {
    subject: `${key} ${stretch?.number}`,
  });

  return {
    rows,
    stretch: stretch ?? NO_STRETCH,
    isLive: stretch?.to === undefined,
    showNewest,
    showOlder: () => {
      if (!stretch?.from) return;
      void grow(async ({ from }) => ({ from: await findOlderEdge(database, shown, from, PAGE) }));
    },
    showNewer: () => {
      if (stretch?.to === undefined) return;
      void grow(async ({ to }) => ({ to: await findNewerEdge(database, shown, to!, PAGE) }));
    },
    showAround: ({ id, ts }) =>
      begin(async () => ({
        from: await findOlderEdge(database, shown, ts.getTime(), PAGE),
        to: await findNewerEdge(database, shown, ts.getTime(), PAGE),
        target: id,
      })),
  };
}
