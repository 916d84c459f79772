import type { TextKey } from '@/i18n';
import type { GlyphName } from '@/ui/CustomIcon';

export type RoomAction = { icon: GlyphName; text: TextKey; onPress: () => void; testID: string };

/** A swipe uncovers the three named ones. A menu and screen readers have all, in this order. */
export type RoomActions = Record<'toggleRead' | 'toggleFavorite' | 'hide', RoomAction> &
  Record<string, RoomAction>;
