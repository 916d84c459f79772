import { AccessibilityInfo } from 'react-native';

import type { Announce, Hush } from './announce.types';

export const announce: Announce = (text) =>
  AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });

// A phone keeps no text that was said.
export const hush: Hush = () => {};
