import { useLayoutEffect } from 'react';

import type { UseFreshPresses } from './useFreshPresses.types';

/** A browser clicks what lies under a lifted finger, also when that was not there when the touch began. */
export const useFreshPresses: UseFreshPresses = (active = true) => {
  useLayoutEffect(() => {
    if (!active) return;
    let isFresh = false;
    const onPointerDown = () => {
      isFresh = true;
    };
    const onClick = (event: MouseEvent) => {
      // Those of the keyboard and of assistive tools count no clicks.
      if (isFresh || event.detail === 0) return;
      event.preventDefault();
      event.stopPropagation();
    };
    window.addEventListener('pointerdown', onPointerDown, true);
    window.addEventListener('click', onClick, true);
    return () => {
      window.removeEventListener('pointerdown', onPointerDown, true);
      window.removeEventListener('click', onClick, true);
    };
  }, [active]);
};
