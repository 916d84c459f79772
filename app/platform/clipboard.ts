/*
 * Copies text through Expo; a rejected write is answered with false.
 */
import { setStringAsync } from 'expo-clipboard';

import type { Clipboard } from './clipboard.types';

export const clipboard: Clipboard = {
  write: (text) => setStringAsync(text).catch(() => false),
  wantsPress: false,
};
