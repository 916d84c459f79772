/*
 * Chooses how one entry of the list is drawn: as a separator, as a button where history is
 * missing, or as a message. Separators are sorted out first, since the code after that reads a
 * record from the entry.
 */
import { memo } from 'react';

import type { MessageHost } from '@/screens/message/MessageHost';
import { MessageRow } from '@/screens/message/MessageRow';
import { MESSAGE_TYPE_LOAD_MORE } from '@/sync/messages';

import { DateUnreadSeparator } from './DateUnreadSeparator';
import { isLine, isMarker, type ListEntry, type RecordEntry } from './entries';
import { LoadMoreButton } from './LoadMoreButton';

type Props = {
  entry: ListEntry;
  host: MessageHost;
  isHighlighted: boolean;
  /** The history goes on here, and the reader has come to its end. */
  isReached: boolean;
  loadMore: (marker: RecordEntry['record']) => Promise<void>;
};

/**
 * With memo, a row is drawn anew only when a prop changes identity, so host and loadMore should
 * stay stable between renders.
 */
export const ListRow = memo(function ListRow({ entry, host, isHighlighted, isReached, loadMore }: Props) {
  if (isLine(entry)) return <DateUnreadSeparator ts={entry.day} unread={entry.isUnread} />;
  const { record, previous, isFirstUnread } = entry;
  // Only the MESSAGE_TYPE_LOAD_MORE marker loads by itself, once reached; other markers wait for a
  // press.
  if (isMarker(record)) {
    return (
      <LoadMoreButton
        type={record.t!}
        load={() => loadMore(record)}
        isWanted={record.t === MESSAGE_TYPE_LOAD_MORE && isReached}
      />
    );
  }
  return (
    <MessageRow
      item={record}
      previousItem={previous}
      host={host}
      isSetApart={isFirstUnread}
      highlighted={isHighlighted}
    />
  );
});
