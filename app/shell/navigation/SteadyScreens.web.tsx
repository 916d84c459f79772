/*
 * Listens on the window in the capture phase, and so hears a click before the elements of the page
 * do. A late click is stopped there, and a late mouse press loses its default action.
 */
import { useEffect } from 'react';

import { mayBeDouble, readPress } from '@/ui/doublePress';

import { isLate, notePress } from './screenPresses';
import type { SteadyScreensProps } from './SteadyScreens.types';

const isLateClick = (event: MouseEvent) => mayBeDouble(event) && isLate(readPress(event));

/** A double click selects the text under it. */
function onMouseDown(event: MouseEvent) {
  if (isLateClick(event)) event.preventDefault();
}

function onClick(event: MouseEvent) {
  if (isLateClick(event)) {
    event.preventDefault();
    event.stopPropagation();
  }
  // Only clicks are noted, after the check: a mousedown noted as well would make its own click
  // look like a second press.
  notePress(readPress(event));
}

export function SteadyScreens({ children }: SteadyScreensProps) {
  useEffect(() => {
    window.addEventListener('mousedown', onMouseDown, true);
    window.addEventListener('click', onClick, true);
    return () => {
      window.removeEventListener('mousedown', onMouseDown, true);
      window.removeEventListener('click', onClick, true);
    };
  }, []);
  return children;
}
