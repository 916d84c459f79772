import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import type { KnownRoom } from '@/screens/room-info/types';

/** Shows what can be done with the room. */
export function openRoomActions(room: KnownRoom) {
  const { rid, t } = room;
  if (!rid) return;
  logEvent(events.ROOM_GO_RA);
  NavigationService.navigate('RoomActionsView', { rid, t, room });
}
