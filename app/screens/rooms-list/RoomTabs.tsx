import type { LegendListRef } from '@legendapp/list/react-native';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { useIsOffline } from '@/screens/shared/useIsOffline';
import { useAppSelector } from '@/store';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Notice } from '@/ui/Notice';

import { RoomList } from './RoomList';
import { startSearch } from './roomSearch';
import { type Tabs, TABS } from './roomTabs';

type Props = {
  tabs: Tabs<SubscriptionRecord>;
  isSearching: boolean;
  /** Further rooms are being read. */
  isPartial: boolean;
  /** The server has told all rooms. */
  isComplete: boolean;
};

function EmptyTab() {
  return (
    <Notice
      icon="discussions"
      title={i18n.t('No_messages_yet')}
      hint="请输入名字或Halvora号搜索对话"
      action={i18n.t('Search')}
      onPress={startSearch}
    />
  );
}
const emptyTab = <EmptyTab />;

/** Below the rooms that others have written in while the list itself is on its way. */
function FurtherRooms() {
  const isFailed = useAppSelector((state) => state.rooms.failure);
  return useIsOffline() || isFailed ? null : <LoadingIndicator />;
}
const furtherRooms = <FurtherRooms />;

/** The rooms of the selected tab. The other lists stay as they were left. */
export function RoomTabs({ tabs, isSearching, isPartial, isComplete }: Props) {
  const selected = useAppSelector((state) => state.rooms.tabSelectIndex);
  const [opened, setOpened] = useState([selected]);
  if (!opened.includes(selected)) setOpened([...opened, selected]);

  // Under the room that a search has found, a browser's list can't be scrolled.
  const isInFront = useIsFocused();
  const isDue = useRef(false);
  const selectedList = useRef<LegendListRef>(null);
  useEffect(() => {
    if (isSearching) isDue.current = true;
    else if (isInFront && isDue.current) {
      isDue.current = false;
      void selectedList.current?.scrollToOffset({ offset: 0, animated: false });
    }
  }, [isSearching, isInFront]);

  useEffect(() => AppEventEmitter.emit('ROOMS_SHOWN'), []);

  return TABS.map((tab, index) =>
    opened.includes(index) ? (
      <RoomList
        key={tab}
        ref={index === selected ? selectedList : undefined}
        rooms={tabs[tab]}
        isHidden={isSearching || index !== selected}
        empty={isPartial || !isComplete ? null : emptyTab}
        footer={isComplete ? undefined : furtherRooms}
      />
    ) : null,
  );
}
