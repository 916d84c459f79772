import { isSameDay } from '@/screens/message/grouping';
import type { RowMessage } from '@/screens/message/MessageContext';
import { MESSAGE_TYPE_ANY_LOAD, MESSAGE_TYPE_LOAD_NEXT_CHUNK } from '@/sync/messages';

/** A message, or a place where more can be loaded, with what stands above it. */
export type RecordEntry = { key: string; record: RowMessage; previous?: RowMessage; isFirstUnread: boolean };

/**
 * Says that a day begins below, or what is unread. It is no part of the row below it: such a line goes when older messages
 * come, and the row must not change its height for that before the reader's eyes.
 */
export type LineEntry = { key: string; day?: Date; isUnread: boolean };

export type ListEntry = RecordEntry | LineEntry;

export const isLine = (entry: ListEntry): entry is LineEntry => !('record' in entry);

export const isMarker = ({ t }: Pick<RowMessage, 't'>) => MESSAGE_TYPE_ANY_LOAD.includes(t ?? '');

export const isNewerMarker = ({ t }: Pick<RowMessage, 't'>) => t === MESSAGE_TYPE_LOAD_NEXT_CHUNK;

export const isMessage = (entry: ListEntry): entry is RecordEntry =>
  !isLine(entry) && !isMarker(entry.record);

/** All that stands in the list, from top to bottom, with the line for unread messages above the first of them. */
export function toEntries(rows: RowMessage[], firstUnread?: string): ListEntry[] {
  return rows.flatMap((record, index) => {
    const { id, ts } = record;
    const previous = rows[index - 1];
    const isFirstUnread = id === firstUnread;
    const entry = { key: id, record, previous, isFirstUnread };
    const day = previous && isSameDay(ts, previous.ts) ? undefined : ts;
    return day || isFirstUnread ? [{ key: `above-${id}`, day, isUnread: isFirstUnread }, entry] : entry;
  });
}

export function isSameEntry(one: ListEntry, other: ListEntry): boolean {
  if (isLine(one) || isLine(other)) {
    return (
      isLine(one) &&
      isLine(other) &&
      one.isUnread === other.isUnread &&
      one.day?.getTime() === other.day?.getTime()
    );
  }
  const { record, previous, isFirstUnread } = one;
  return record === other.record && previous === other.previous && isFirstUnread === other.isFirstUnread;
}

/** The first message that someone else wrote at this time or later: marked as unread, it may have set the time to its own. */
export function findFirstUnread(
  rows: Pick<RowMessage, 'id' | 'ts' | 't' | 'u'>[],
  since: number,
  userId?: string,
): string | undefined {
  const isUnread = (row: (typeof rows)[number]) =>
    row.ts.getTime() >= since && row.u?._id !== userId && !isMarker(row);
  return rows.find(isUnread)?.id;
}
