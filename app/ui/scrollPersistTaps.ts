import { Platform, type ScrollViewProps } from 'react-native';

/** For forms and lists: taps reach the controls while the keyboard is up, dragging moves it away. */
export const scrollPersistTaps = {
  keyboardShouldPersistTaps: 'always',
  keyboardDismissMode: 'interactive',
} as const satisfies ScrollViewProps;

/** For long lists. Android knows no keyboard that follows the finger: there it would stay up over what is read. */
export const listDismissMode = Platform.OS === 'android' ? 'on-drag' : 'interactive';
