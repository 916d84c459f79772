import type { RefObject } from 'react';
import type { ScrollView } from 'react-native';

/** Lets a mouse wheel, which turns up and down only, move what lies side by side. */
export type UseWheelAlong = (strip: RefObject<ScrollView | null>) => void;
