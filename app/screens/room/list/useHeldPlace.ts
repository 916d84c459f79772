import type { LegendListRef } from '@legendapp/list/react-native';
import { type RefObject, useEffect, useRef } from 'react';

import { isMessage, type ListEntry } from './entries';

/** Which row stays where it is while others come or go. */
export function useHeldPlace(list: RefObject<LegendListRef | null>, entries: ListEntry[], first?: string) {
  /** As they stood before the change that is being drawn. */
  const shown = useRef<ListEntry[]>([]);
  useEffect(() => {
    shown.current = entries;
  }, [entries]);
  /** What the reader was led to last. */
  const target = useRef(first);

  const findTarget = () => {
    const { start = 0, end = 0 } = list.current?.getState() ?? {};
    const index = target.current ? shown.current.findIndex(({ key }) => key === target.current) : -1;
    return start <= index && index <= end ? index : -1;
  };

  return {
    lead: (id: string) => void (target.current = id),

    holdsPlace(entry: ListEntry) {
      // As long as it is in view: what was written around it may come only now.
      if (findTarget() >= 0) return entry.key === target.current;
      // With what comes above it, the oldest message may join a group and lose its head. The reader's place is kept by
      // those below it, where there are any in view.
      const oldest = shown.current.findIndex(isMessage);
      const isOldest = entry.key === shown.current[oldest]?.key;
      return isMessage(entry) && (!isOldest || (list.current?.getState().end ?? 0) <= oldest);
    },

    /** Whether the reader looks at a message from beyond a gap: what comes there is not what they wait for. */
    isLedBeyond(gap: string | undefined) {
      const index = findTarget();
      return index >= 0 && index < shown.current.findIndex(({ key }) => key === gap);
    },
  };
}
