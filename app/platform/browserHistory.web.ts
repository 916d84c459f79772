import { backHandlers } from './backHandlers';
import type { BrowserHistory } from './browserHistory.types';

type OwnHistory = {
  currentEntry: { index: number } | null;
  entries(): { key: string }[];
  traverseTo(key: string): Record<'committed' | 'finished', Promise<unknown>>;
};

/** Older browsers have none. */
const getOwnHistory = () => (window as { navigation?: OwnHistory }).navigation;

/**
 * Of the page's entry now shown: how many of the app's steps lie before it. A page that is reloaded on its way from one entry
 * to another can come back with the other's number, which may be more than there are entries.
 */
const readPosition = () =>
  Math.min(Number(Object(window.history.state).step) || 0, getOwnHistory()?.currentEntry?.index ?? Infinity);

/**
 * Pages in frames leave entries among the app's, also when their frame is gone; counted along, they would swallow the
 * step. Older browsers can't tell them apart.
 */
function go(steps: number) {
  const own = getOwnHistory();
  const entry = own?.entries()[(own.currentEntry?.index ?? NaN) + steps];
  if (!own || !entry) return window.history.go(steps);
  const { committed, finished } = own.traverseTo(entry.key);
  // The user's own press can get ahead of it.
  for (const end of [committed, finished]) end.catch(() => {});
}

/**
 * The browser's history gets one entry for each step into the app: each screen, and each layer that "back" closes. The
 * entries say only their number. Whenever the two differ, the history is moved to where the app is.
 */
export const browserHistory: BrowserHistory = {
  follow({ count, goBack }) {
    const { history } = window;
    let position = readPosition();
    let last = position;
    let isMoving = false;
    let goal = position;
    let isDue = false;

    const move = (steps: number) => {
      isMoving = true;
      goal = position + steps;
      go(steps);
    };

    const settle = () => {
      isDue = false;
      if (isMoving) return;
      const wanted = count() + backHandlers.count();
      if (wanted <= last) {
        if (wanted !== position) move(wanted - position);
      } else if (position < last) {
        move(last - position);
      } else {
        while (position < wanted) history.pushState({ step: ++position }, '');
        last = position;
      }
    };

    // A change often comes in pieces, such as one layer that takes the place of another.
    const update = () => {
      if (!isDue) setTimeout(settle);
      isDue = true;
    };

    window.addEventListener('popstate', () => {
      const isBack = !isMoving && readPosition() < position;
      position = readPosition();
      // Entries that are not as they were counted are made anew; else the way to them would never end.
      if (isMoving && position < goal) last = position;
      isMoving = false;
      if (isBack && !backHandlers.press('back')) {
        // Nothing of the app is left to go back to.
        if (count() === 0) return history.go(-position - 1);
        goBack();
      }
      update();
    });

    backHandlers.onChange(update);
    return update;
  },
};
