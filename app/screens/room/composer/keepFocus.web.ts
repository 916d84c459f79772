import type { ViewProps } from 'react-native';

/** A browser would take the focus from the field, and a phone's keyboard with it. */
export const keepFocus = {
  onMouseDown: (event: { preventDefault(): void }) => event.preventDefault(),
} as ViewProps;
