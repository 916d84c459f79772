import { useRef } from 'react';
import usePressEvents from 'react-native-web/dist/modules/usePressEvents';

import type { UseTextPress } from './useTextPress.types';

/** In a browser, text knows no long press, and leaves it to what lies around it. What is behind `Pressable` knows both. */
export const useTextPress: UseTextPress = (presses) => usePressEvents(useRef(null), presses);
