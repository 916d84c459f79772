import { useEffect, useEffectEvent } from 'react';

import type { UseWheel } from './useWheel.types';

/** Of the wheel's way in pixels; a pinch on a pad is told in much smaller steps. */
const WHEEL_SPEED = 0.002;
const PAD_SPEED = 0.01;
const LINE = 16;

export const useWheel: UseWheel = (view, onTurn) => {
  const turn = useEffectEvent(onTurn);
  useEffect(() => {
    const element = view.current as unknown as HTMLElement | null;
    const onWheel = (event: WheelEvent) => {
      // The browser would zoom the whole page.
      event.preventDefault();
      const { left, top } = element!.getBoundingClientRect();
      const way = event.deltaMode === WheelEvent.DOM_DELTA_LINE ? event.deltaY * LINE : event.deltaY;
      const factor = Math.exp(-way * (event.ctrlKey ? PAD_SPEED : WHEEL_SPEED));
      turn({ factor, x: event.clientX - left, y: event.clientY - top });
    };
    element?.addEventListener('wheel', onWheel, { passive: false });
    return () => element?.removeEventListener('wheel', onWheel);
  }, [view]);
};
