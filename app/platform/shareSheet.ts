/*
 * Hands a text to React Native's share dialog, where only a rejection becomes false.
 */
import { Share } from 'react-native';

import type { ShareSheet } from './shareSheet.types';

export const shareSheet: ShareSheet = {
  share: (text) =>
    Share.share({ message: text }).then(
      () => true,
      () => false,
    ),
};
