import type { ViewProps } from 'react-native';

/** For what is pressed while the user writes. A phone leaves the focus where it is by itself. */
export const keepFocus: ViewProps = {};
