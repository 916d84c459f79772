import type { GestureResponderEvent } from 'react-native';

/** How soon after a press, and how near to it, the next one belongs to it. */
const DOUBLE_PRESS = { time: 300, distance: 12 };

export type Press = { at: number; x: number; y: number };

/** Timed by when the finger did it: on a busy device the handlers run later. */
export function readPress(event: GestureResponderEvent['nativeEvent'] | MouseEvent): Press {
  const at = 'timestamp' in event ? event.timestamp : 'timeStamp' in event ? event.timeStamp : NaN;
  return { at, x: event.pageX, y: event.pageY };
}

export const isDouble = (press: Press, before: Press | undefined) =>
  before !== undefined &&
  press.at - before.at < DOUBLE_PRESS.time &&
  Math.hypot(press.x - before.x, press.y - before.y) < DOUBLE_PRESS.distance;

/** Browsers count the clicks of a mouse. Those of the keyboard have none, and those of a finger are not always counted. */
export function mayBeDouble(event: object): boolean {
  const { detail, pointerType } = event as Partial<PointerEvent>;
  return detail === undefined || detail > 1 || (detail === 1 && pointerType === 'touch');
}
