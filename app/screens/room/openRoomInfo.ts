import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

/** Shows who someone is, or what a room is about. */
export function openRoomInfo({ t, rid }: { t: string; rid: string }) {
  logEvent(t === 'd' ? events.ROOM_GO_USER_INFO : events.ROOM_GO_ROOM_INFO);
  if (rid !== getUserSelector(store.getState()).id) NavigationService.navigate('RoomInfoView', { t, rid });
}
