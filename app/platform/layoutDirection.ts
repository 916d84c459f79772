import { I18nManager } from 'react-native';

import type { LayoutDirection } from './layoutDirection.types';

export const layoutDirection: LayoutDirection = {
  isRTL: () => I18nManager.getConstants().isRTL,
  rootProps: {},

  // The system itself begins in the direction of the device's language.
  begin() {},

  set(rtl) {
    // Allowed only together with forced: else the device's own language would turn the app round.
    I18nManager.allowRTL(rtl);
    I18nManager.forceRTL(rtl);
    I18nManager.swapLeftAndRightInRTL(rtl);
  },
};
