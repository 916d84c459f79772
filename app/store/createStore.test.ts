/*
 * Checks, on fake timers, what a store's watchers are told of the app's moves and of its first
 * action. `setUp` builds a store over a hand-driven platform and starts a watcher that notes
 * action types; a test then runs the timers to get the first report, and may push further states
 * through `change`.
 */
import { take } from 'typed-redux-saga';

import { appInit } from './actions/app';
import { APP_STATE } from './actionTypes';
import { createAppStateMiddleware } from './appStateMiddleware';
import { createStore } from './createStore';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** A store on a fake platform, with a watcher that notes every action it sees. */
function setUp(currentState = 'active') {
  const seen: string[] = [];
  // A placeholder until the middleware subscribes, when its own listener takes this place.
  let change = (_state: string) => {};
  const appState = createAppStateMiddleware({
    currentState,
    addEventListener: (_, listener) => (change = listener),
  });
  const { store, watch } = createStore(appState);
  watch(function* () {
    while (true) seen.push((yield* take('*')).type);
  });
  return { store, seen, change: (...states: string[]) => states.forEach((state) => change(state)) };
}

const { FOREGROUND, BACKGROUND } = APP_STATE;

// 'inactive' is not remembered, so an 'active' after it is no move. 'unknown' sends nothing but is
// remembered, so the 'active' after it counts as one.
test.each([
  [['active', 'inactive', 'active'], []],
  [
    ['inactive', 'background', 'active'],
    [BACKGROUND, FOREGROUND],
  ],
  [['background', 'background'], [BACKGROUND]],
  [['unknown', 'active'], [FOREGROUND]],
])('in the foreground, %j tells the watchers %j', (states, expected) => {
  const { seen, change } = setUp();
  // The first report waits in a timeout, so nothing has been sent yet.
  expect(seen).toEqual([]);
  jest.runAllTimers();
  expect(seen).toEqual([FOREGROUND]);
  change(...states);
  // Leaves out the FOREGROUND of the start, checked just above.
  expect(seen.slice(1)).toEqual(expected);
});

test('a start in the background is told as such', () => {
  const { store, seen } = setUp('background');
  jest.runAllTimers();
  expect(seen).toEqual([BACKGROUND]);
  expect(store.getState().app).toMatchObject({ foreground: false, background: true });
});

test('the watchers see the very first action', () => {
  const { store, seen } = setUp();
  store.dispatch(appInit());
  expect(seen).toEqual([appInit().type]);
});
