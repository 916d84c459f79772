import { type Ref, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { useToday } from '@/lib/useToday';
import type { MessageHost } from '@/screens/message/MessageHost';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { StatusStrip } from '@/screens/shared/StatusStrip';
import type { ServerContext } from '@/sync/context';
import { isPrivateAnswer } from '@/sync/messages';

import { EmptyRoom } from './EmptyRoom';
import { findFirstUnread, isMessage, type RecordEntry, toEntries } from './entries';
import { HistoryOnItsWay } from './HistoryOnItsWay';
import type { Shown } from './messageQueries';
import { MessageStretch, type MessageStretchHandle } from './MessageStretch';
import { useArrivals } from './useArrivals';
import { type Messages, useMessages } from './useMessages';
import { useReadThread } from './useReadThread';
import { useRefresh } from './useRefresh';
import { useThreadHead } from './useThreadHead';

/** How long the target of a jump stands out. */
const HIGHLIGHT_TIME = 10_000;

export type RoomMessageListHandle = {
  /** Brings a stored message into view and makes it stand out. */
  jumpTo(message: { id: string; ts: Date }): Promise<void>;
  showNewest(): void;
  showNow: Messages['showNow'];
  scrollBy(distance: number): void;
  getNewest(): RecordEntry['record'] | undefined;
};

type Props = {
  ref?: Ref<RoomMessageListHandle>;
  context: ServerContext;
  shown: Shown;
  host: MessageHost;
  /** History is on its way. */
  isLoading: boolean;
  /** So is what was written while the line was cut, or it will be. */
  isBehind: boolean;
  /** Why it did not come. */
  failure?: string;
  /** Asks for it again. */
  retry: () => void;
  /** Marks the first message of others after this time. */
  unreadSince?: number | null;
  loadMore: (marker: RecordEntry['record']) => Promise<void>;
  /** A message is being looked for, to go to. */
  isSearching: boolean;
};

/** The messages of a room or thread, with what is said while they are on their way. */
export function RoomMessageList(props: Props) {
  const { ref, context, shown, host, unreadSince, loadMore, isSearching, ...history } = props;
  const messages = useMessages(context, shown);
  const { rows, stretch, isLive } = messages;
  useReadThread(shown.tmid, rows);
  useArrivals(rows, history.isLoading, host, shown);
  const head = useThreadHead(context, shown);
  const list = useRef<MessageStretchHandle>(null);
  const [highlighted, setHighlighted] = useState<string>();
  const refresh = useRefresh(context, shown);

  const isWhole = stretch.from === 0;
  const userId = host.user.id;
  const today = useToday();
  const entries = useMemo(() => {
    if (!rows) return undefined;
    const firstUnread = unreadSince ? findFirstUnread(rows, unreadSince, userId) : undefined;
    return toEntries(isWhole && head ? [head, ...rows] : rows, firstUnread);
    // In another time zone other messages are the first of their day.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [rows, isWhole, head, unreadSince, userId, today]);

  useEffect(() => {
    if (!highlighted) return;
    const timer = setTimeout(() => setHighlighted(undefined), HIGHLIGHT_TIME);
    return () => clearTimeout(timer);
  }, [highlighted]);

  const showNewest = () => {
    if (!isLive || messages.isLeaving() || !list.current?.goToEnd()) messages.showNewest();
  };
  useImperativeHandle(ref, () => ({
    showNewest,
    showNow: messages.showNow,
    scrollBy: (distance) => list.current?.scrollBy(distance),
    getNewest: () => entries?.filter(isMessage).findLast(({ record }) => !isPrivateAnswer(record))?.record,
    async jumpTo(message) {
      setHighlighted(message.id);
      if (messages.isLeaving() || !list.current?.goTo(message.id)) await messages.showAround(message);
    },
  }));

  // What a first jump leads away from would only flash up, and lose a press on it.
  const [isBegun, setBegun] = useState(false);
  if (!isBegun && entries && !isSearching) setBegun(true);

  const isWanting = history.isLoading || Boolean(history.failure);
  if (!entries || !isBegun) return <View style={styles.area} />;
  if (entries.length === 0) {
    return (
      <View style={styles.area}>
        {isWanting ? <FirstLoad failure={history.failure} onRetry={history.retry} /> : <EmptyRoom />}
      </View>
    );
  }

  return (
    <View style={styles.area} testID="room-view-messages">
      {isWanting && <StatusStrip failure={history.failure} onRetry={history.retry} />}
      <MessageStretch
        key={stretch.number}
        ref={list}
        messages={messages}
        entries={entries}
        host={host}
        highlighted={highlighted}
        isBehind={history.isBehind}
        loadMore={loadMore}
        showNewest={showNewest}
        isInThread={!!shown.tmid}
        {...refresh}
      />
      {history.isLoading && <HistoryOnItsWay />}
    </View>
  );
}

const styles = StyleSheet.create({ area: { flex: 1 } });
