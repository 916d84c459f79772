import type { Phone } from './phone';
import type { View } from './screen';

/** How long after it shows a new window gets the focus. */
const DELAY = 60;

const isWindow = ({ name }: View) => /ModalHostView$/.test(name);

/** Android's windows over the app's own. Only the one that has the focus can open the keyboard. */
export function createWindows(phone: Phone) {
  let last: number | undefined;
  let focused: number | undefined;
  return {
    draw(views: View[]) {
      const next = views.findLast(isWindow)?.tag;
      if (next === last) return;
      last = next;
      setTimeout(() => {
        if (phone.isClosed || next !== last) return;
        // The app hears only of its own window.
        if (!next !== !focused) phone.emit('appStateFocusChange', !next);
        focused = next;
      }, DELAY);
    },

    hasFocus(view: View) {
      let window: View | null = view;
      while (window && !isWindow(window)) window = window.parent;
      return window?.tag === focused;
    },
  };
}
