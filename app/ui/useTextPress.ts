/*
 * Passes both handlers through unchanged, to be spread onto a `Text`.
 */
import type { UseTextPress } from './useTextPress.types';

export const useTextPress: UseTextPress = (presses) => presses;
