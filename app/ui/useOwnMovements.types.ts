import type { RefObject } from 'react';
import type { View } from 'react-native';

/**
 * Which movements of a finger over the view belong to the app: all, or those to the sides. A browser that is not told so
 * takes their end for a fling, and the next tap for the finger that stops it.
 */
export type UseOwnMovements = (view: RefObject<View | null>, own: 'all' | 'sideways') => void;
