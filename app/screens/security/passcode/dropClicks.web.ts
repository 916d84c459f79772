import type { DropClicks } from './dropClicks.types';

function onTouchEnd(event: TouchEvent) {
  if (event.cancelable) event.preventDefault();
}

/**
 * A browser clicks what lies under a lifted finger, also where that was covered as the touch began. By then React may have
 * taken the touched view away, and would hear nothing.
 */
export const dropClicks: DropClicks = (view) =>
  (view as HTMLElement | null)?.addEventListener('touchend', onTouchEnd);
