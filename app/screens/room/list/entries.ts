import type { RowMessage } from '@/screens/message/MessageContext';
import { MESSAGE_TYPE_ANY_LOAD, MESSAGE_TYPE_LOAD_NEXT_CHUNK } from '@/sync/messages';

/** A message, or a place where more can be loaded, with what stands above it. */
export type ListEntry = { record: RowMessage; previous?: RowMessage };

export const isMarker = ({ t }: Pick<RowMessage, 't'>) => MESSAGE_TYPE_ANY_LOAD.includes(t ?? '');

export const isNewerMarker = ({ t }: Pick<RowMessage, 't'>) => t === MESSAGE_TYPE_LOAD_NEXT_CHUNK;

/** With the message that a thread hangs on above the replies. */
export function toEntries(rows: RowMessage[], head?: RowMessage): ListEntry[] {
  const all = head ? [head, ...rows] : rows;
  return all.map((record, index) => ({ record, previous: all[index - 1] }));
}

export const isSameEntry = (one: ListEntry, other: ListEntry) =>
  one.record === other.record && one.previous === other.previous;

/** The first message that someone else wrote after this time. */
export function findFirstUnread(
  rows: Pick<RowMessage, 'id' | 'ts' | 't' | 'u'>[],
  since: number,
  userId?: string,
): string | undefined {
  const isUnread = (row: (typeof rows)[number]) =>
    row.ts.getTime() > since && row.u?._id !== userId && !isMarker(row);
  return rows.find(isUnread)?.id;
}
