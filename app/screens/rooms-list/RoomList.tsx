import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import { memo, type ReactElement, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';

import { useAppSelector } from '@/store';
import { isListHidden } from '@/ui/isListHidden';
import { listPersistTaps } from '@/ui/listPersistTaps';
import { RefreshControl } from '@/ui/RefreshControl';

import { refreshRooms } from './roomActions';
import { RoomListRow } from './RoomListRow';
import { type RoomItem, ROW_HEIGHT } from './RoomsListItem';
import { findRisen } from './roomTabs';

type Props = {
  rooms: RoomItem[];
  /** Stays as it is, out of sight. */
  isHidden?: boolean;
  /** What a search found, in place of rooms that can be acted on and loaded anew. */
  isFound?: boolean;
  /** Stands in the place of the rows where there are none. */
  empty: ReactElement | null;
  footer?: ReactElement;
  ref?: Ref<LegendListRef>;
};

/** How far beyond the visible rows others are drawn already. */
const DRAWN_AHEAD = 2 * ROW_HEIGHT;

/** Up to here the first rooms are in view, and those that come there are to be seen. */
const AT_TOP = ROW_HEIGHT / 2;

const getRowHeight = () => ROW_HEIGHT;
const getKey = ({ rid }: RoomItem) => rid;
const renderRoom = ({ item }: { item: RoomItem }) => <RoomListRow item={item} />;

const isSameList = (one: RoomItem[], other: RoomItem[]) =>
  one.length === other.length && one.every((room, index) => room === other[index]);

/** Rows watch their rooms by themselves, so the list draws anew only when rooms come, go or move. */
export const RoomList = memo(
  function RoomList({ rooms, isHidden, isFound = false, empty, footer, ref }: Props) {
    const refreshing = useAppSelector((state) => state.rooms.refreshing);
    const list = useRef<LegendListRef>(null);
    useImperativeHandle(ref, () => list.current!);

    const [last, setLast] = useState({ rooms, risen: new Set<string>() });
    if (last.rooms !== rooms) setLast({ rooms, risen: findRisen(last.rooms, rooms) });
    // Whoever is about to press a row finds it where it was, though a room from below goes to the top.
    const holdsPlace = ({ rid }: RoomItem) =>
      !last.risen.has(rid) && list.current!.getState().scroll > AT_TOP && !isListHidden(list.current);
    return (
      <LegendList
        ref={list}
        data={rooms}
        renderItem={renderRoom}
        keyExtractor={getKey}
        getFixedItemSize={getRowHeight}
        estimatedItemSize={ROW_HEIGHT}
        recycleItems={false}
        drawDistance={DRAWN_AHEAD}
        maintainVisibleContentPosition={
          isFound ? undefined : { data: true, size: true, shouldRestorePosition: holdsPlace }
        }
        ListEmptyComponent={empty}
        ListFooterComponent={footer}
        refreshControl={
          isFound ? undefined : <RefreshControl refreshing={refreshing} onRefresh={refreshRooms} />
        }
        style={isHidden ? styles.hidden : styles.list}
        {...listPersistTaps}
      />
    );
  },
  (before, after) =>
    before.isHidden === after.isHidden &&
    before.ref === after.ref &&
    before.empty === after.empty &&
    before.footer === after.footer &&
    isSameList(before.rooms, after.rooms),
);

const styles = StyleSheet.create({ list: { flex: 1 }, hidden: { display: 'none' } });
