export const ACTION_WIDTH = 80;
/** A row opened to the right closes when it is let go nearer than this; one opened to the left at twice as much. */
export const SMALL_SWIPE = 40;
/** From here on, letting go acts at once. */
export const LONG_SWIPE = 240;

/** Nearer than this the finger has not begun to drag. */
export const DRAG_FROM = 20;

export type SwipeAction = 'toggleRead' | 'hide';
type Release = { /** Where the row comes to rest. */ rest: number; action?: SwipeAction };

/**
 * What happens when a row that rested at `rest` is let go after it was dragged by `translation`. In a right-to-left
 * layout the actions have changed sides.
 */
export function releaseSwipe(rest: number, translation: number, isRTL: boolean): Release {
  'worklet';
  const [right, left]: [Required<Release>, Required<Release>] = isRTL
    ? [
        { rest: 2 * ACTION_WIDTH, action: 'hide' },
        { rest: -ACTION_WIDTH, action: 'toggleRead' },
      ]
    : [
        { rest: ACTION_WIDTH, action: 'toggleRead' },
        { rest: -2 * ACTION_WIDTH, action: 'hide' },
      ];
  const offset = rest + translation;

  if (rest === 0) {
    if (offset >= LONG_SWIPE) return { rest: 0, action: right.action };
    if (offset <= -LONG_SWIPE) return { rest: 0, action: left.action };
    if (offset === 0) return { rest: 0 };
    return { rest: offset > 0 ? right.rest : left.rest };
  }
  if (rest > 0) {
    if (offset < SMALL_SWIPE) return { rest: 0 };
    return offset > LONG_SWIPE ? { rest: 0, action: right.action } : { rest: right.rest };
  }
  if (offset > -2 * SMALL_SWIPE) return { rest: 0 };
  return offset < -LONG_SWIPE ? { rest: 0, action: left.action } : { rest: left.rest };
}

/** How far the row has moved when the finger has: it sets out gently where the drag begins, and soon catches up. */
export function followFinger(distance: number): number {
  'worklet';
  const ahead = Math.abs(distance) - DRAG_FROM;
  const caughtUp = 4 * DRAG_FROM;
  return Math.abs(distance) >= caughtUp ? distance : (Math.sign(distance) * Math.max(ahead, 0) * 4) / 3;
}
