/*
 * Runs the watcher on a new store for each test, dispatches one of the start-up actions and checks
 * the state that results.
 */
import { keyValueStore } from '@/platform/keyValueStore';
import { system } from '@/platform/system';
import { appInit, appInitLocalSettings, appStart, ROOT_INSIDE, ROOT_OUTSIDE } from '@/store/actions/app';
import { createStore } from '@/store/createStore';

import { initWatcher } from './initWatcher';

// Stands in for the whole module, so `hideSplash` is all that `system` has in these tests.
jest.mock('@/platform/system', () => ({ system: { hideSplash: jest.fn() } }));

function startStore() {
  const { store, watch } = createStore();
  watch(initWatcher);
  return store;
}

/**
 * Real time, not fake timers: the sagas wait for storage, whose promises need turns of the event
 * loop.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

test('a first start shows the logged-out screens', async () => {
  const store = startStore();
  store.dispatch(appInit());
  await settle();
  expect(store.getState().app).toMatchObject({ root: ROOT_OUTSIDE, ready: true });
  expect(system.hideSplash).toHaveBeenCalled();
});

// Nothing is awaited here: `ready` has to be true by the time `dispatch` returns.
test('a start that a link or a push answered counts as ready too', () => {
  const store = startStore();
  store.dispatch(appStart({ root: ROOT_INSIDE }));
  expect(store.getState().app.ready).toBe(true);
});

// Both keys are written ahead of the dispatch that makes the saga read them. "{broken" does not
// parse, which leaves true, while "false" is a choice and stays false.
test('what the user refused is in the store, and an unreadable choice counts as never made', async () => {
  await keyValueStore.setItem('ZN_CRASH_REPORT_KEY', '{broken');
  await keyValueStore.setItem('ZN_ANALYTICS_EVENTS_KEY', 'false');
  const store = startStore();
  store.dispatch(appInitLocalSettings());
  await settle();
  expect(store.getState().crashReport).toEqual({ allowCrashReport: true, allowAnalyticsEvents: false });
});
