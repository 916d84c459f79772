/*
 * Looks up the opener once on mount and, after unmounting, focuses it without scrolling if the
 * focus was lost.
 */
import { useEffect } from 'react';

import { findOpener, isFocusLost } from './focus';
import type { UseFocusReturn } from './useFocusReturn.types';

export const useFocusReturn: UseFocusReturn = () => {
  useEffect(() => {
    const opener = findOpener();
    return () => {
      // Once this part is gone.
      setTimeout(() => {
        if (isFocusLost()) opener?.focus({ preventScroll: true });
      });
    };
  }, []);
};
