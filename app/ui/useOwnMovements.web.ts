/*
 * Listens to touches on the view's element and cancels the browser's own handling of the movements
 * that `own` claims. A touch's first movement settles whose it is, for the rest of that touch.
 */
import { useEffect } from 'react';

import type { UseOwnMovements } from './useOwnMovements.types';

export const useOwnMovements: UseOwnMovements = (view, own) => {
  useEffect(() => {
    const element = view.current as unknown as HTMLElement | null;
    if (!element) return;
    let start = { clientX: 0, clientY: 0 };
    /** Known from the first movement on. */
    let isOwn: boolean | undefined;
    const onStart = ({ touches }: TouchEvent) => {
      if (touches.length > 1) return;
      start = touches[0]!;
      isOwn = own === 'all' || undefined;
    };
    const onMove = (event: TouchEvent) => {
      const { clientX, clientY } = event.touches[0]!;
      // Decided once, and a `false` stays too: 8 across and 3 down is the app's, while 5 and 5 is
      // left to the browser.
      isOwn ??= Math.abs(clientX - start.clientX) > Math.abs(clientY - start.clientY);
      if (isOwn && event.cancelable) event.preventDefault();
    };
    element.addEventListener('touchstart', onStart, { passive: true });
    element.addEventListener('touchmove', onMove, { passive: false });
    return () => {
      element.removeEventListener('touchstart', onStart);
      element.removeEventListener('touchmove', onMove);
    };
  }, [view, own]);
};
