import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { goRoom } from '@/sync/rooms/goRoom';

import { endSearch } from './roomSearch';
import type { RoomItem } from './RoomsListItem';

export function openRoom(item: RoomItem) {
  const { app, room } = store.getState();
  const { navigationRef, navigate } = NavigationService;
  // A second tap comes while the first one's room slides in.
  if (!app.isMasterDetail && navigationRef.getCurrentRoute()?.name !== 'RoomsListView') return;
  endSearch();
  logEvent(events.RL_GO_ROOM);
  if (app.isMasterDetail && room.rooms.includes(item.rid)) {
    // It is open beside the list, though perhaps behind another tab.
    navigate('ChatsStackNavigator');
    return;
  }
  void goRoom({ item });
}
