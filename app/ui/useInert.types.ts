import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Takes a view out of reach of keys and screen readers, as under something that has opened over it. */
export type UseInert = (view: RefObject<View | null>, isInert: boolean) => void;
