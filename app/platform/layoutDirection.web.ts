import { createElement, type ComponentType } from 'react';
import { AppRegistry, View, type ViewProps } from 'react-native';

import type { LayoutDirection } from './layoutDirection.types';

const STORAGE_KEY = 'layoutDirection';

function readStored(): boolean {
  try {
    return localStorage.getItem(STORAGE_KEY) === 'rtl';
  } catch {
    return false; // The browser keeps nothing for this page.
  }
}

const isRTL = readStored();

if (isRTL) {
  // The document turns what the browser lays out; the view around the app turns styles with start and end.
  document.documentElement.dir = 'rtl';
  const DirectedView = View as unknown as ComponentType<ViewProps & { dir: 'rtl' }>;
  AppRegistry.setWrapperComponentProvider(
    () =>
      function RightToLeft(props: ViewProps) {
        return createElement(DirectedView, { ...props, dir: 'rtl', style: { flex: 1 } });
      },
  );
}

export const layoutDirection: LayoutDirection = {
  isRTL: () => isRTL,

  set(rtl) {
    try {
      localStorage.setItem(STORAGE_KEY, rtl ? 'rtl' : 'ltr');
    } catch {
      // Then the app stays as it is, which can be read too.
    }
  },
};
