import type { TextKey } from '@/i18n';
import type { GlyphName } from '@/ui/CustomIcon';

type Acts = {
  isRead: boolean;
  isFavorite: boolean;
  onToggleRead: () => void;
  onToggleFavorite: () => void;
  onHide: () => void;
};

export type RoomAction = { icon: GlyphName; text: TextKey; onPress: () => void; testID: string };
export type RoomActions = Record<'toggleRead' | 'toggleFavorite' | 'hide', RoomAction>;

/** What can be done with a room in the list, as the room is now: by a swipe, from a menu or by a screen reader. */
export const offerActions = ({
  isRead,
  isFavorite,
  onToggleRead,
  onToggleFavorite,
  onHide,
}: Acts): RoomActions => ({
  toggleRead: {
    icon: isRead ? 'flag' : 'check',
    text: isRead ? 'Unread' : 'Read',
    onPress: onToggleRead,
    testID: 'room-row-toggle-read',
  },
  toggleFavorite: {
    icon: isFavorite ? 'star-filled' : 'pin',
    text: isFavorite ? 'Unfavorite' : 'Favorite',
    onPress: onToggleFavorite,
    testID: 'room-row-toggle-favorite',
  },
  hide: { icon: 'delete', text: 'Hide', onPress: onHide, testID: 'room-row-hide' },
});
