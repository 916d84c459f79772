import type { LegendListRef } from '@legendapp/list/react-native';
import { Platform } from 'react-native';

/**
 * Whether a browser has taken a list off the screen, where it has no height and can't be scrolled. A phone keeps both, and
 * has no node to ask while the list is being put together.
 */
export const isListHidden = (list: LegendListRef | null) =>
  Platform.OS === 'web' && list?.getScrollableNode()?.clientHeight === 0;
