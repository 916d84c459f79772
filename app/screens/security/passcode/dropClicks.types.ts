import type { View } from 'react-native';

/** Set as the `ref` of what counts a finger as it lands: no click follows. */
export type DropClicks = (view: View | null) => void;
