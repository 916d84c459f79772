/*
 * Turns a room record into the three actions a list row offers. Whether it is read and whether it
 * is a favourite is looked up once per call, so icon, label and handler agree: a row saying
 * "Unread" sends read = true, whatever the record says by then.
 */
import type { SubscriptionRecord } from '@/database';
import { isRead, type RoomType } from '@/lib/rooms';

import { hideChannel, toggleFav, toggleRead } from './roomActions';
import type { RoomActions } from './RoomsListItem';

/** What can be done with a room in the list, as the room is now. */
export function offerActions(room: SubscriptionRecord): RoomActions {
  const { rid } = room;
  const read = isRead(room);
  const favorite = Boolean(room.f);
  return {
    toggleRead: {
      icon: read ? 'flag' : 'check',
      text: read ? 'Unread' : 'Read',
      onPress: () => void toggleRead(rid, read),
      testID: 'room-row-toggle-read',
    },
    toggleFavorite: {
      icon: favorite ? 'star-filled' : 'pin',
      text: favorite ? 'Unfavorite' : 'Favorite',
      onPress: () => void toggleFav(rid, favorite),
      testID: 'room-row-toggle-favorite',
    },
    hide: {
      icon: 'delete',
      text: 'Hide',
      // Unlike the two flags above, the type is read from the record at the press.
      onPress: () => void hideChannel(rid, room.t as RoomType),
      testID: 'room-row-hide',
    },
  };
}
