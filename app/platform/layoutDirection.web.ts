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

// The document turns what the browser lays out; the view around the app turns styles with start and end.
if (isRTL) document.documentElement.dir = 'rtl';

export const layoutDirection: LayoutDirection = {
  isRTL: () => isRTL,
  rootProps: isRTL ? { dir: 'rtl' } : {},

  set(rtl) {
    try {
      localStorage.setItem(STORAGE_KEY, rtl ? 'rtl' : 'ltr');
    } catch {
      // Then the app stays as it is, which can be read too.
    }
  },
};
