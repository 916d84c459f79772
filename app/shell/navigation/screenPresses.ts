import { isDouble, type Press } from '@/ui/doublePress';

let lastPress: Press | undefined;
let hasScreenChanged = false;

export function markScreenChange() {
  hasScreenChanged = true;
}

/** Whether the screen that a press was meant for has gone by the first press of a double one. */
export const isLate = (press: Press) => hasScreenChanged && isDouble(press, lastPress);

/** A late one counts for nothing: whoever presses on and on, as through several screens back, means it. */
export function notePress(press: Press) {
  if (isLate(press)) return;
  hasScreenChanged = false;
  lastPress = press;
}
