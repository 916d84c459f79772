/*
 * Opens a room from the list, ending a running search first; beside a master-detail layout the
 * list stays usable, so only the single-pane layout checks the route.
 */
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { goRoom } from '@/sync/rooms/goRoom';

import { endSearch } from './roomSearch';
import type { RoomItem } from './RoomsListItem';

export function openRoom(item: RoomItem) {
  const { isMasterDetail } = store.getState().app;
  // A second tap comes while the first one's room slides in.
  if (!isMasterDetail && NavigationService.navigationRef.getCurrentRoute()?.name !== 'RoomsListView') return;
  // Does nothing when no search is open.
  endSearch();
  logEvent(events.RL_GO_ROOM);
  void goRoom({ item });
}
