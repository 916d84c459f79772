import { AppState } from 'react-native';
import type { StoreEnhancer } from 'redux';

import { APP_STATE } from './actionTypes';

export type AppStateSource = {
  readonly currentState: string;
  addEventListener(type: 'change', listener: (state: string) => void): unknown;
};

/** Turns the app's moves between foreground and background into actions. */
export const createAppStateMiddleware =
  (source: AppStateSource): StoreEnhancer =>
  (createStore) =>
  (reducer, preloadedState) => {
    const store = createStore(reducer, preloadedState);
    const dispatch = (type: string) => store.dispatch({ type } as Parameters<typeof store.dispatch>[0]);
    let lastState = '';

    const report = (state: string) => {
      // Phones pass through "inactive" on the way to the background, and on every pulled-down panel.
      if (state === 'inactive') return;
      if (state !== lastState) {
        if (state === 'active') dispatch(APP_STATE.FOREGROUND);
        if (state === 'background') dispatch(APP_STATE.BACKGROUND);
      }
      lastState = state;
    };

    source.addEventListener('change', report);
    setTimeout(() => report(source.currentState));
    return store;
  };

export const appStateMiddleware = createAppStateMiddleware(AppState);
