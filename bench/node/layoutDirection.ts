import type { LayoutDirection } from '@/platform/layoutDirection.types';

/** Nothing is laid out. */
export const layoutDirection: LayoutDirection = {
  isRTL: () => false,
  rootProps: {},
  begin() {},
  set() {},
};
