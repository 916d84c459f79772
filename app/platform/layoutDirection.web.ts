import type { LayoutDirection } from './layoutDirection.types';

const STORAGE_KEY = 'layoutDirection';

function readStored(): string | null {
  try {
    return localStorage.getItem(STORAGE_KEY);
  } catch {
    return null; // The browser keeps nothing for this page.
  }
}

const stored = readStored();
let isRTL = false;

/** The document turns what the browser lays out; the view around the app turns styles with start and end. */
function apply(rtl: boolean) {
  isRTL = rtl;
  document.documentElement.dir = rtl ? 'rtl' : 'ltr';
}

apply(stored === 'rtl');

export const layoutDirection: LayoutDirection = {
  isRTL: () => isRTL,
  get rootProps() {
    return isRTL ? { dir: 'rtl' } : {};
  },

  // In a browser the navigator's row turns round by itself.
  drawerPosition: 'left',

  begin(rtl) {
    if (!stored) apply(rtl);
  },

  set(rtl) {
    try {
      localStorage.setItem(STORAGE_KEY, rtl ? 'rtl' : 'ltr');
    } catch {
      // Then the app stays as it is, which can be read too.
    }
  },
};
