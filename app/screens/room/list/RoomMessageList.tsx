import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useMemo, useRef, useState } from 'react';
import {
  Keyboard,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  StyleSheet,
  View,
} from 'react-native';

import type { MessageHost } from '@/screens/message/MessageHost';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { StatusStrip } from '@/screens/shared/StatusStrip';
import type { ServerContext } from '@/sync/context';
import { isListHidden } from '@/ui/isListHidden';
import { RefreshControl } from '@/ui/RefreshControl';
import { listDismissMode, scrollPersistTaps } from '@/ui/scrollPersistTaps';

import { hasKeyboard } from '../composer/hasKeyboard';

import { EmptyRoom } from './EmptyRoom';
import {
  findFirstUnread,
  isMarker,
  isMessage,
  isSameEntry,
  type ListEntry,
  type RecordEntry,
  toEntries,
} from './entries';
import { HistoryOnItsWay } from './HistoryOnItsWay';
import { ListRow } from './ListRow';
import type { Shown } from './messageQueries';
import { ScrollToEndButton } from './ScrollToEndButton';
import { useArrivals } from './useArrivals';
import { useFlood } from './useFlood';
import { useHeldPlace } from './useHeldPlace';
import { type Messages, useMessages } from './useMessages';
import { useReadThread } from './useReadThread';
import { useRefresh } from './useRefresh';
import { useThreadHead } from './useThreadHead';

/** How long the target of a jump stands out. */
const HIGHLIGHT_TIME = 10_000;
/** How far from the newest message the way back to it is offered. */
const FAR_FROM_END = 200;
/** Less than this is no distance: browsers round. */
const AT_END = 2;
/** How far the list moves through its rows. */
const MOST_SCREENS_PASSED = 3;
const TYPICAL_ROW = 64;
const DRAWN_AHEAD = 600;
/** Half a screen. Where many messages come, these are drawn before the list goes to its end, and the rest after it. */
const LAST_ROWS = { bottom: 9 };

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

type Move = (animated: boolean) => Promise<void> | undefined;

const getKey = ({ key }: ListEntry) => key;

export function RoomMessageList(props: Props) {
  const { ref, context, shown, host, unreadSince, loadMore, isSearching, ...history } = props;
  const messages = useMessages(context, shown);
  const { rows, stretch, isLive, showNewest } = messages;
  useReadThread(shown.tmid, rows);
  useArrivals(rows, history.isLoading, host, shown);
  const head = useThreadHead(context, shown);
  const list = useRef<LegendListRef>(null);
  // The stretch that is kept at its end: the user has not scrolled or jumped since. The list left behind by a jump may still
  // report that it is at its end, which says nothing of the next one.
  const followed = useRef<number>(undefined);
  const readyStretch = useRef<number>(undefined);
  /** At the last scroll event. */
  const scrolled = useRef({ offset: 0, height: 0 });
  /** Where the list moves, a finger or wheel is at it, and not the list itself for rows that have come. */
  const isUsers = useRef(false);
  /** Where the list is on its way to, unless the user scrolls meanwhile. */
  const sought = useRef<Move>(undefined);
  const [highlighted, setHighlighted] = useState<string>();
  const [isFar, setFar] = useState(false);
  /** The user has left the newest message, be it by a finger's breadth. */
  const [isAway, setAway] = useState(false);
  const { refreshing, refresh } = useRefresh(context, shown);
  /** The place where the oldest history goes on, at the time when the reader stood near the oldest row. */
  const [reached, setReached] = useState<string>();

  const isWhole = stretch.from === 0;
  const userId = host.user.id;
  const entries = useMemo(() => {
    if (!rows) return undefined;
    const firstUnread = unreadSince ? findFirstUnread(rows, unreadSince, userId) : undefined;
    return toEntries(isWhole && head ? [head, ...rows] : rows, firstUnread);
  }, [rows, isWhole, head, unreadSince, userId]);
  const extraData = useMemo(
    () => ({ host, highlighted, reached, loadMore }),
    [host, highlighted, reached, loadMore],
  );

  const { lead, holdsPlace, isLedBeyond } = useHeldPlace(list, entries);

  // Out of sight a browser gives every row no height at all, and the list would draw ever more of them to fill its own.
  const isHidden = () => isListHidden(list.current);
  const getHiddenSize = ({ key }: ListEntry) => {
    if (!isHidden()) return undefined;
    const { sizes, contentLength, data } = list.current!.getState();
    return sizes.get(key) ?? Math.round(contentLength / data.length);
  };

  useEffect(() => {
    if (!highlighted) return;
    const timer = setTimeout(() => setHighlighted(undefined), HIGHLIGHT_TIME);
    return () => clearTimeout(timer);
  }, [highlighted]);

  // The list tells of an edge only when it is reached. Whoever stands at one needs the next page also when the last one
  // was too short, or was still being read.
  const fill = () => {
    const { scroll, scrollLength, contentLength } = list.current?.getState() ?? {};
    if (readyStretch.current !== stretch.number || !scrollLength || isHidden()) return;
    if (scroll! < scrollLength) {
      messages.showOlder();
      // Single messages may stand above the place where the history goes on.
      const gap = rows?.find(isMarker)?.id;
      if (isWhole && !isLedBeyond(gap)) setReached(gap);
    }
    const left = contentLength! - scroll! - scrollLength;
    if (left < scrollLength) messages.showNewer();
    if (left <= AT_END) {
      messages.forgetOlder();
      setAway(false);
      // A list that has room for all its rows never tells of a scroll.
      if (!isUsers.current && isLive) followed.current = stretch.number;
    } else if (isUsers.current && followed.current !== stretch.number) setAway(true);
    setFar(left >= FAR_FROM_END);
  };
  const { isFlood, endFlood } = useFlood(entries);
  // The list's own way to stay at the end gets lost where rows come and go at once, or come while the field below grows.
  const stay = () => {
    if (followed.current === stretch.number) void list.current?.scrollToEnd({ animated: false });
    fill();
  };
  const settle = useEffectEvent(() => (isFlood ? endFlood() : stay()));
  useEffect(() => {
    if (followed.current === stretch.number) isUsers.current = false;
    // By then the list has moved to keep the reader's place.
    const frame = requestAnimationFrame(settle);
    return () => cancelAnimationFrame(frame);
  }, [entries, stretch.number, isFlood]);

  const stopFollowing = () => {
    followed.current = undefined;
    sought.current = undefined;
  };

  // Further away are rows that are not measured yet: a list that begins anew gets there at once and exactly.
  const isNear = (distance: number) =>
    Math.abs(distance) <= MOST_SCREENS_PASSED * (list.current?.getState().scrollLength ?? 0);

  const moveTo = async (go: Move) => {
    sought.current = go;
    await go(true);
    // Some rows were measured only as they passed.
    if (sought.current === go) void go(false);
  };

  const goToNewest = () => {
    // Nothing that moves from here on is the user's doing.
    isUsers.current = false;
    if (isLive && isNear(list.current?.getState().distanceFromEnd ?? 0)) {
      // Moved there slowly, the list stops short where rows turn out lower than it took them for.
      void moveTo(() => list.current?.scrollToEnd({ animated: false }));
    } else showNewest();
  };

  useImperativeHandle(ref, () => ({
    showNewest: goToNewest,
    showNow: messages.showNow,
    scrollBy(distance) {
      stopFollowing();
      const offset = (list.current?.getState().scroll ?? 0) + distance;
      void list.current?.scrollToOffset({ offset, animated: true });
    },
    getNewest: () => entries?.findLast(isMessage)?.record,
    async jumpTo(message) {
      stopFollowing();
      setHighlighted(message.id);
      lead(message.id);
      const { positionByKey, scroll = 0 } = list.current?.getState() ?? {};
      if (isNear((positionByKey?.(message.id) ?? Infinity) - scroll)) {
        const place = { key: message.id, viewPosition: 0.5 };
        void moveTo((animated) => list.current?.scrollToKey({ ...place, animated }));
      } else await messages.showAround(message);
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

  const target = stretch.target ? entries.findIndex(({ key }) => key === stretch.target) : -1;
  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const left = contentSize.height - layoutMeasurement.height - contentOffset.y;
    // Rows that shrink or go take the list up with them. Further up it goes with the user, who leaves the end slowly.
    const shrunk = Math.max(0, scrolled.current.height - contentSize.height);
    const isLeft = isUsers.current && contentOffset.y + shrunk < scrolled.current.offset;
    scrolled.current = { offset: contentOffset.y, height: contentSize.height };
    if (isLeft) followed.current = undefined;
    else if (left <= AT_END) followed.current = isLive ? stretch.number : undefined;
    fill();
  };

  return (
    <View style={styles.area} testID="room-view-messages">
      {isWanting && <StatusStrip failure={history.failure} onRetry={history.retry} />}
      <LegendList
        key={stretch.number}
        ref={list}
        data={entries}
        extraData={extraData}
        renderItem={renderEntry}
        keyExtractor={getKey}
        itemsAreEqual={isSameEntry}
        estimatedItemSize={TYPICAL_ROW}
        getFixedItemSize={getHiddenSize}
        // Many messages may arrive there, and each row that is out of sight keeps a pressed key waiting.
        drawDistance={isAway ? DRAWN_AHEAD : TYPICAL_ROW}
        alwaysRender={isLive && !isAway ? LAST_ROWS : undefined}
        alignItemsAtEnd
        {...(target >= 0
          ? { initialScrollIndex: { index: target, viewPosition: 0.5 } }
          : { initialScrollAtEnd: true })}
        // Whoever has left would be taken back by rows above, which are measured only on the way to them.
        maintainScrollAtEnd={isLive && !isFlood && !isAway}
        maintainVisibleContentPosition={{ data: true, size: true, shouldRestorePosition: holdsPlace }}
        onReady={() => {
          readyStretch.current = stretch.number;
          fill();
        }}
        onUserScroll={() => {
          isUsers.current = true;
          sought.current = undefined;
          // A phone does it by itself.
          if (Platform.OS === 'web' && !hasKeyboard) Keyboard.dismiss();
        }}
        onScroll={onScroll}
        // The list learns of its new height only after the scroll event that a turned tablet brings.
        onLayout={() => requestAnimationFrame(stay)}
        style={styles.area}
        contentContainerStyle={styles.content}
        recycleItems={false}
        refreshControl={<RefreshControl refreshing={refreshing} onRefresh={refresh} />}
        {...scrollPersistTaps}
        keyboardDismissMode={listDismissMode}
      />
      {history.isLoading && <HistoryOnItsWay />}
      {(isFar || !isLive) && <ScrollToEndButton isInThread={!!shown.tmid} onPress={goToNewest} />}
    </View>
  );
}

type Drawn = Pick<Props, 'host' | 'loadMore'> & { highlighted?: string; reached?: string };

const renderEntry = ({ item, extraData }: { item: ListEntry; extraData: Drawn }) => {
  const { host, highlighted, reached, loadMore } = extraData;
  return (
    <ListRow
      entry={item}
      host={host}
      isHighlighted={item.key === highlighted}
      isReached={item.key === reached}
      loadMore={loadMore}
    />
  );
};

const styles = StyleSheet.create({
  area: { flex: 1 },
  content: { paddingTop: 8, paddingBottom: 10 },
});
