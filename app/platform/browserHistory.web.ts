import { backHandlers } from './backHandlers';
import type { AppSteps, BrowserHistory } from './browserHistory.types';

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

let steps: AppSteps | undefined;
let position = readPosition();
let last = position;
let isMoving = false;
let goal = position;
let isDue = false;

function move(by: number) {
  isMoving = true;
  goal = position + by;
  go(by);
}

function settle() {
  isDue = false;
  if (isMoving || !steps) return;
  const wanted = steps.count() + backHandlers.count();
  if (wanted <= last) {
    if (wanted !== position) move(wanted - position);
  } else if (position < last) {
    move(last - position);
  } else {
    while (position < wanted) window.history.pushState({ step: ++position }, '');
    last = position;
  }
}

/** A change often comes in pieces, such as one layer that takes the place of another. */
function update() {
  if (!isDue) setTimeout(settle);
  isDue = true;
}

function onMoved() {
  const isBack = !isMoving && readPosition() < position;
  position = readPosition();
  // Entries that are not as they were counted are made anew; else the way to them would never end.
  if (isMoving && position < goal) last = position;
  isMoving = false;
  if (isBack && steps && !backHandlers.press('back')) {
    // Nothing of the app is left to go back to.
    if (steps.count() === 0) return window.history.go(-position - 1);
    steps.goBack();
  }
  update();
}

/**
 * The browser's history gets one entry for each step into the app: each screen, and each layer that "back" closes. The
 * entries say only their number. Whenever the two differ, the history is moved to where the app is.
 */
export const browserHistory: BrowserHistory = {
  follow(given) {
    // Hot reload runs the caller again. A second listener would take each step twice.
    if (!steps) {
      window.addEventListener('popstate', onMoved);
      backHandlers.onChange(update);
    }
    steps = given;
    return update;
  },
};
