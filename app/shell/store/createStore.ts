import { configureStore, Tuple, type Middleware, type Store } from '@reduxjs/toolkit';
import createSagaMiddleware, { type Saga } from 'redux-saga';

import { logError } from '@/lib/log';

import type { AppAction } from './actions';
import { appStateMiddleware } from './appStateMiddleware';
import { rootReducer, type RootState } from './rootReducer';

export type AppStore = Store<RootState, AppAction>;

/**
 * The watchers start with the first action, just ahead of it. Many of them import modules that import the
 * store, and by then all of those have loaded, whichever came first.
 */
export function createStore(rootWatcher: Saga<[]>, appState = appStateMiddleware): AppStore {
  const watchers = createSagaMiddleware({ onError: logError });
  let started = false;

  const startWatchers: Middleware = () => (next) => (action) => {
    if (!started) {
      started = true;
      watchers.run(rootWatcher);
    }
    return next(action);
  };

  return configureStore({
    reducer: rootReducer,
    // The toolkit's own checks would walk every error and record that an action carries.
    middleware: () => new Tuple(startWatchers, watchers),
    // Outermost, so that what it dispatches reaches the watchers too.
    enhancers: (defaults) => new Tuple(appState, ...defaults({ autoBatch: false })),
    // The state holds the session's token, which a browser extension has no business to see.
    devTools: false,
  });
}
