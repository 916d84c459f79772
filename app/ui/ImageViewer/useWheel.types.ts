import type { RefObject } from 'react';
import type { View } from 'react-native';

/** A wheel turned over the view, or a pinch on a laptop's pad; the point is counted from the view's corner. */
export type Turn = { factor: number; x: number; y: number };

export type UseWheel = (view: RefObject<View | null>, onTurn: (turn: Turn) => void) => void;
