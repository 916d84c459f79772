import { memo } from 'react';

import { isSameDay } from '@/screens/message/grouping';
import type { MessageHost } from '@/screens/message/MessageHost';
import { MessageRow } from '@/screens/message/MessageRow';
import { MESSAGE_TYPE_LOAD_MORE } from '@/sync/messages';

import { DateUnreadSeparator } from './DateUnreadSeparator';
import { isMarker, type ListEntry } from './entries';
import { LoadMoreButton } from './LoadMoreButton';

type Props = ListEntry & {
  host: MessageHost;
  isHighlighted: boolean;
  isFirstUnread: boolean;
  loadMore: (marker: ListEntry['record']) => Promise<void>;
};

/** What stands in the list for one record. */
export const ListRow = memo(function ListRow(props: Props) {
  const { record, previous, host, isHighlighted, isFirstUnread, loadMore } = props;
  if (isMarker(record)) {
    return (
      <LoadMoreButton
        type={record.t!}
        load={() => loadMore(record)}
        runOnRender={record.t === MESSAGE_TYPE_LOAD_MORE && !previous}
      />
    );
  }
  const isNewDay = !previous || !isSameDay(record.ts, previous.ts);
  return (
    <>
      {isNewDay || isFirstUnread ? (
        <DateUnreadSeparator ts={isNewDay ? record.ts : undefined} unread={isFirstUnread} />
      ) : null}
      <MessageRow
        item={record}
        previousItem={previous}
        host={host}
        isSetApart={isFirstUnread}
        highlighted={isHighlighted}
      />
    </>
  );
});
