import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Makes the rows of an open sheet usable from a keyboard, and gives the focus back when it closes. */
export type UseSheetKeys = (panel: RefObject<View | null>, isClosing: boolean) => void;
