import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import {
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { Keyboard, Platform, StyleSheet } from 'react-native';

import type { MessageHost } from '@/screens/message/MessageHost';
import { isListHidden } from '@/ui/isListHidden';
import { listPersistTaps } from '@/ui/listPersistTaps';
import { RefreshControl } from '@/ui/RefreshControl';

import { hasKeyboard } from '../composer/hasKeyboard';

import { isMarker, isSameEntry, type ListEntry, type RecordEntry } from './entries';
import { focusRow } from './focusRow';
import { ListRow } from './ListRow';
import { arrive, AT_END, begin, CALM_AFTER, hold, isUnsteady, lead, type Place, release, see } from './place';
import { ScrollToEndButton } from './ScrollToEndButton';
import { useCaughtUp } from './useCaughtUp';
import { useFlood } from './useFlood';
import { useHeldPlace } from './useHeldPlace';
import type { Messages } from './useMessages';

/** How far from the newest message the way back to it is offered. */
const FAR_FROM_END = 200;
/** How far the list moves through its rows. */
const MOST_SCREENS_PASSED = 3;
/** How often it is sent to the same message until that one stays where it is. */
const MOST_MOVES = 10;
const TYPICAL_ROW = 64;
const DRAWN_AHEAD = 600;
/** Half a screen. Where many messages come, these are drawn before the list goes to its end, and the rest after it. */
const LAST_ROWS = { bottom: 9 };

export type MessageStretchHandle = {
  /** Goes to a message that is near, or answers that it isn't. */
  goTo(id: string): boolean;
  /** The same for the end. */
  goToEnd(): boolean;
  scrollBy(distance: number): void;
};

type Props = {
  ref: Ref<MessageStretchHandle>;
  messages: Messages;
  entries: ListEntry[];
  host: MessageHost;
  /** The target of a jump. */
  highlighted?: string;
  /** More may come by itself below what was jumped to. */
  isBehind: boolean;
  loadMore: (marker: RecordEntry['record']) => Promise<void>;
  showNewest: () => void;
  isInThread: boolean;
  refreshing: boolean;
  refresh: () => void;
};

const getKey = ({ key }: ListEntry) => key;

/** What of the list is in view. A browser tells of a move before the list has heard of its own new height; a phone after. */
function measure(list: LegendListRef) {
  if (Platform.OS !== 'web') {
    const { contentLength: height, scrollLength: window, distanceFromEnd: left } = list.getState();
    return { height, window, left };
  }
  const { scrollHeight: height, clientHeight: window, scrollTop } = list.getScrollableNode();
  return { height, window, left: Math.max(0, height - window - scrollTop) };
}

/** A part of the history that one can scroll through. A jump that leads further begins another. */
export function MessageStretch(props: Props) {
  const { ref, messages, entries, host, highlighted, isBehind, loadMore, showNewest } = props;
  const { rows, stretch, isLive } = messages;
  const list = useRef<LegendListRef>(null);
  const isReady = useRef(false);
  const [first] = useState(() => begin(!!stretch.target));
  const place = useRef(first);
  /** The list is on its way to the message that it was sent to last. */
  const move = useRef<object>(undefined);
  /** What the reader was led to, if the end came into view with it: they go with the newest message as long as they see both. */
  const led = useRef<string>(undefined);
  const [state, setState] = useState(first.state);
  const [isFar, setFar] = useState(false);
  /** The place where the oldest history goes on, at the time when the reader stood near the oldest row. */
  const [reached, setReached] = useState<string>();
  const extraData = useMemo(
    () => ({ host, highlighted, reached, loadMore }),
    [host, highlighted, reached, loadMore],
  );

  const held = useHeldPlace(list, entries, stretch.target);

  // Out of sight a browser gives every row no height at all, and the list would draw ever more of them to fill its own.
  const isHidden = () => isListHidden(list.current);
  const getHiddenSize = ({ key }: ListEntry, index: number) => {
    if (!isHidden()) return undefined;
    const { sizes, contentLength, data, positionAtIndex } = list.current!.getState();
    const { paddingTop, paddingBottom } = styles.content;
    const isLast = index === data.length - 1;
    const end = isLast ? contentLength - paddingTop - paddingBottom : positionAtIndex(index + 1);
    // Drawn anew, the list forgets what it has measured, but not where its rows are. Only a new one has no place yet.
    const size = sizes.get(key) ?? end - positionAtIndex(index);
    return size >= 0 ? size : Math.round(contentLength / data.length);
  };

  const change = (next: Place) => {
    place.current = next;
    setState(next.state);
  };

  const findTop = (id: string) => {
    const { positionByKey, scroll = 0 } = list.current?.getState() ?? {};
    return (positionByKey?.(id) ?? 0) - scroll;
  };

  const lookAgain = useRef(() => {});
  const hasCaughtUp = useCaughtUp(isBehind, lookAgain);
  // The list tells of an edge only when it is reached. Whoever stands at one needs the next page also when the last one
  // was too short, or was still being read.
  const look = () => {
    if (!isReady.current || !list.current) return;
    if (isHidden()) {
      // Covered before the list had come to rest at its end, it would leave the reader there at their return.
      const { state: last, sight } = place.current;
      if (isLive && last === 'reading' && sight && sight.left <= AT_END) change(begin(false));
      return;
    }
    const sight = { ...measure(list.current), at: performance.now() };
    const { left, height, window } = sight;
    if (!window) return;
    const isThere = !move.current && hasCaughtUp();
    if (isThere && isLive && place.current.state === 'led' && led.current && findTop(led.current) >= left) {
      change(begin(false));
      // A press that is being held would end with it.
      if (left > AT_END) void list.current.scrollToEnd({ animated: false });
    }
    if (isUnsteady(place.current, sight)) requestAnimationFrame(() => lookAgain.current());
    change((isThere ? arrive : see)(place.current, sight, isLive));
    if (isLive && left <= AT_END && place.current.state === 'reading')
      setTimeout(() => lookAgain.current(), CALM_AFTER);
    if (height - left < 2 * window) {
      messages.showOlder();
      // Single messages may stand above the place where the history goes on.
      const gap = rows?.find(isMarker)?.id;
      if (stretch.from === 0 && !held.isLedBeyond(gap)) setReached(gap);
    }
    if (left < window) messages.showNewer();
    if (left <= AT_END) messages.forgetOlder();
    setFar(left >= FAR_FROM_END);
  };
  useEffect(() => {
    lookAgain.current = look;
  });
  const { isFlood, endFlood } = useFlood(entries);
  // The list's own way to stay at the end gets lost where rows come and go at once, or come while the field below grows.
  const stay = () => {
    if (place.current.state === 'following') void list.current?.scrollToEnd({ animated: false });
    look();
  };
  const settle = useEffectEvent(() => (isFlood ? endFlood() : stay()));
  // Drawn anew, the list makes up once more for rows that have just been measured. It is no reader who goes up then.
  useLayoutEffect(() => {
    if (place.current.state === 'following' && !place.current.isHeld) place.current = begin(false);
  }, [entries, extraData]);
  useEffect(() => {
    place.current = release(place.current);
    // By then the list has moved to keep the reader's place.
    const frame = requestAnimationFrame(settle);
    return () => cancelAnimationFrame(frame);
  }, [entries, extraData, isFlood, isBehind]);

  // Further away are rows that are not measured yet: a list that begins anew gets there at once and exactly.
  const isNear = (distance: number) =>
    Math.abs(distance) <= MOST_SCREENS_PASSED * (list.current?.getState().scrollLength ?? 0);

  const focus = (id: string) => {
    const { indexByKey, elementAtIndex } = list.current!.getState();
    void focusRow(elementAtIndex(indexByKey(id) ?? -1));
  };

  // At once: each row that is measured on the way would stop a slow move, or lead it astray.
  const moveTo = async (id: string) => {
    const own = (move.current = {});
    led.current = undefined;
    change(lead(place.current));
    held.lead(id);
    // Rows around it are measured only once they are drawn.
    for (let times = 0; times < MOST_MOVES; times++) {
      const before = findTop(id);
      await list.current?.scrollToKey({ key: id, viewPosition: 0.5, animated: false });
      await new Promise(requestAnimationFrame);
      // Another jump may have begun a new list meanwhile.
      if (move.current !== own || !list.current) return;
      if (Math.abs(findTop(id) - before) <= AT_END) break;
    }
    move.current = undefined;
    if (list.current && measure(list.current).left <= AT_END) led.current = id;
    look();
    focus(id);
  };

  useImperativeHandle(ref, () => ({
    goTo(id) {
      const { positionByKey, scroll = 0 } = list.current?.getState() ?? {};
      if (!isNear((positionByKey?.(id) ?? Infinity) - scroll)) return false;
      void moveTo(id);
      return true;
    },
    goToEnd() {
      // Whoever is there already, and sees many messages come, only seems to be far from it until they are drawn.
      const isThere = place.current.state === 'following';
      if (!isThere && !isNear(list.current?.getState().distanceFromEnd ?? 0)) return false;
      move.current = undefined;
      change(begin(false));
      // Moved there slowly, the list stops short where rows turn out lower than it took them for.
      void list.current?.scrollToEnd({ animated: false }).then(stay);
      return true;
    },
    scrollBy(distance) {
      move.current = undefined;
      change(hold(place.current));
      const offset = (list.current?.getState().scroll ?? 0) + distance;
      void list.current?.scrollToOffset({ offset, animated: true });
    },
  }));

  const target = stretch.target ? entries.findIndex(({ key }) => key === stretch.target) : -1;

  return (
    <>
      <LegendList
        ref={list}
        data={entries}
        extraData={extraData}
        renderItem={renderEntry}
        keyExtractor={getKey}
        itemsAreEqual={isSameEntry}
        estimatedItemSize={TYPICAL_ROW}
        getFixedItemSize={getHiddenSize}
        // Each row that is out of sight keeps a pressed key waiting where many messages arrive, and one that turns out lower
        // than it was taken for leads a moving list astray.
        drawDistance={state === 'reading' ? DRAWN_AHEAD : TYPICAL_ROW}
        alwaysRender={isLive && state !== 'reading' ? LAST_ROWS : undefined}
        alignItemsAtEnd
        {...(target >= 0
          ? { initialScrollIndex: { index: target, viewPosition: 0.5 } }
          : { initialScrollAtEnd: true })}
        // Whoever has left would be taken back by rows above, which are measured only on the way to them.
        maintainScrollAtEnd={isLive && !isFlood && state === 'following'}
        maintainVisibleContentPosition={{ data: true, size: true, shouldRestorePosition: held.holdsPlace }}
        onReady={() => {
          isReady.current = true;
          // On a slow device the list begins where the row was before those above it were measured.
          if (target >= 0) void moveTo(entries[target]!.key);
          else look();
        }}
        onUserScroll={() => {
          move.current = undefined;
          change(hold(place.current));
          // A phone does it by itself.
          if (Platform.OS === 'web' && !hasKeyboard) Keyboard.dismiss();
        }}
        onScroll={look}
        // The list learns of its new height only after the scroll event that a turned tablet brings.
        onLayout={() => requestAnimationFrame(stay)}
        style={styles.area}
        contentContainerStyle={styles.content}
        recycleItems={false}
        refreshControl={<RefreshControl refreshing={props.refreshing} onRefresh={props.refresh} />}
        {...listPersistTaps}
      />
      {(isFar || !isLive) && <ScrollToEndButton isInThread={props.isInThread} onPress={showNewest} />}
    </>
  );
}

type Drawn = Pick<Props, 'host' | 'highlighted' | 'loadMore'> & { reached?: string };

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
