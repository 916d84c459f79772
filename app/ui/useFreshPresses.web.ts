import { useLayoutEffect } from 'react';

import type { UseFreshPresses } from './useFreshPresses.types';

/**
 * A browser presses and clicks what lies under a lifted finger, also when that was not there when the touch began. The end
 * of such a press is let through: it may be that of a mouse, whose press began on what lies below.
 */
export const useFreshPresses: UseFreshPresses = (active = true) => {
  useLayoutEffect(() => {
    if (!active) return;
    let isFresh = false;
    const onPointerDown = () => {
      isFresh = true;
    };
    const onPress = (event: MouseEvent) => {
      // Those of the keyboard and of assistive tools count no clicks.
      if (isFresh || event.detail === 0) return;
      event.preventDefault();
      event.stopPropagation();
    };
    window.addEventListener('pointerdown', onPointerDown, true);
    window.addEventListener('mousedown', onPress, true);
    window.addEventListener('click', onPress, true);
    return () => {
      window.removeEventListener('pointerdown', onPointerDown, true);
      window.removeEventListener('mousedown', onPress, true);
      window.removeEventListener('click', onPress, true);
    };
  }, [active]);
};
