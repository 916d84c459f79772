import type { ScrollViewProps } from 'react-native';

/** For forms and lists: taps reach the controls while the keyboard is up, dragging moves it away. */
export const scrollPersistTaps = {
  keyboardShouldPersistTaps: 'always',
  keyboardDismissMode: 'interactive',
} as const satisfies ScrollViewProps;
