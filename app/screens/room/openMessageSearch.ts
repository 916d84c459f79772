/*
 * Logs that search was asked for, then opens the search view for the given room.
 */
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';

export function openMessageSearch(rid: string) {
  logEvent(events.ROOM_GO_SEARCH);
  NavigationService.navigate('SearchMessagesView', { rid });
}
