import { useEffect } from 'react';

import type { UseWheelAlong } from './useWheelAlong.types';

const LINE = 16;

export const useWheelAlong: UseWheelAlong = (strip) => {
  useEffect(() => {
    const element = strip.current as unknown as HTMLElement | null;
    if (!element) return;
    const onWheel = (event: WheelEvent) => {
      // A pad moves it sideways by itself, and the control key is for the page's size.
      if (event.deltaX || event.ctrlKey) return;
      const way = event.deltaMode === WheelEvent.DOM_DELTA_LINE ? event.deltaY * LINE : event.deltaY;
      const before = element.scrollLeft;
      element.scrollLeft += getComputedStyle(element).direction === 'rtl' ? -way : way;
      // At its end the wheel is for what lies around it.
      if (element.scrollLeft !== before) event.preventDefault();
    };
    element.addEventListener('wheel', onWheel, { passive: false });
    return () => element.removeEventListener('wheel', onWheel);
  }, [strip]);
};
