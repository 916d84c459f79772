import { useEffect } from 'react';

import { findOpener } from './focus';
import type { UseSheetKeys } from './useSheetKeys.types';

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowUp: -1, Tab: 1 };

/** Where a key leads among `count` rows; without a focused row (-1) to the first or the last. */
function findTarget({ key, shiftKey }: KeyboardEvent, current: number, count: number): number | undefined {
  if (key === 'Home') return 0;
  if (key === 'End') return count - 1;
  const step = key === 'Tab' && shiftKey ? -1 : STEPS[key];
  if (!step) return undefined;
  return current < 0 && step < 0 ? count - 1 : (current + step + count) % count;
}

export const useSheetKeys: UseSheetKeys = (panel, isClosing) => {
  useEffect(() => {
    const element = panel.current as unknown as HTMLElement | null;
    if (!element || isClosing) return;
    const opener = findOpener();
    element.focus({ preventScroll: true });

    const onKeyDown = (event: KeyboardEvent) => {
      const rows = [...element.querySelectorAll<HTMLElement>('[tabindex="0"], button')];
      const target = findTarget(event, rows.indexOf(document.activeElement as HTMLElement), rows.length);
      if (target === undefined) return;
      event.preventDefault();
      rows[target]?.focus();
    };
    element.addEventListener('keydown', onKeyDown);
    return () => {
      element.removeEventListener('keydown', onKeyDown);
      // Unless what was chosen has taken the focus elsewhere.
      const { activeElement } = document;
      if (activeElement === document.body || element.contains(activeElement)) {
        opener?.focus({ preventScroll: true });
        // What now lies over the opener takes the focus once nothing else has it.
        if (document.activeElement === activeElement) (activeElement as HTMLElement).blur();
      }
    };
  }, [panel, isClosing]);
};
