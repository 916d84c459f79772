import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useLayoutEffect } from 'react';

import type { SubscriptionRecord } from '@/database';
import { errorText } from '@/lib/errorText';
import { system } from '@/platform/system';
import { QueueRow } from '@/screens/desk/QueueRow';
import { EncryptionBanner } from '@/screens/security/EncryptionBanner';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { StatusStrip } from '@/screens/shared/StatusStrip';
import { UpdatePrompt } from '@/screens/update/UpdatePrompt';
import { useUpdateCheck } from '@/screens/update/useUpdateCheck';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { HeaderBar } from '@/ui/HeaderBar';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { refreshRooms } from './roomActions';
import { endSearch } from './roomSearch';
import { headerOptions, headerParts } from './RoomsHeader';
import { RoomsListTabBar } from './RoomsListTabBar';
import { TABS } from './roomTabs';
import { RoomTabs } from './RoomTabs';
import { SearchResults } from './SearchResults';
import { useInviter } from './useInviter';
import { useRoomCommands } from './useRoomCommands';
import { useRooms } from './useRooms';

const NO_ROOMS: SubscriptionRecord[] = [];

/** The home screen: the user's rooms in four tabs, and the search for others. */
export function RoomsListView() {
  const { backgroundColor } = useColors();
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  const isSearching = useAppSelector((state) => state.rooms.showSearchHeader);
  const failure = useAppSelector(({ rooms }) => (rooms.failure ? errorText(rooms.errorMessage) : undefined));
  const { tabs, isPartial, isComplete } = useRooms();
  const selected = useAppSelector((state) => TABS[state.rooms.tabSelectIndex]);
  const listed = !isSearching && selected && tabs ? tabs[selected] : NO_ROOMS;
  useRoomCommands(listed);
  useInviter(isComplete && !isPartial && tabs?.direct.length === 0);
  const isShown = tabs && (isComplete || TABS.some((tab) => tabs[tab].length > 0));

  const update = useUpdateCheck();

  const navigation = useNavigation();
  useLayoutEffect(() => {
    // Beside the room the list is no screen of its own.
    if (!isMasterDetail) navigation.setOptions(headerOptions);
  }, [navigation, isMasterDetail]);

  useFocusEffect(
    useCallback(() => {
      if (!isSearching) return;
      const back = system.onBackPress(endSearch);
      return () => {
        back.remove();
        endSearch();
      };
    }, [isSearching]),
  );

  return (
    <ThemedSafeAreaView style={{ backgroundColor }} testID="room-list-view">
      <ThemedStatusBar />
      {isMasterDetail ? <HeaderBar {...headerParts} /> : null}
      {isSearching ? <SearchResults /> : <RoomsListTabBar />}
      {isShown ? (
        <>
          {isSearching ? null : <StatusStrip failure={failure} onRetry={refreshRooms} />}
          {isSearching ? null : <EncryptionBanner />}
          {isSearching ? null : <QueueRow />}
          <RoomTabs tabs={tabs} isSearching={isSearching} isPartial={isPartial} isComplete={isComplete} />
          <UpdatePrompt ref={update} />
        </>
      ) : null}
      {tabs && !isShown && !isSearching ? <FirstLoad failure={failure} onRetry={refreshRooms} /> : null}
    </ThemedSafeAreaView>
  );
}
