import { configureStore, Tuple, type Store } from '@reduxjs/toolkit';
import createSagaMiddleware from 'redux-saga';

import { logError } from '@/lib/log';

import type { AppAction } from './actions';
import { appStateMiddleware } from './appStateMiddleware';
import { rootReducer, type RootState } from './rootReducer';

export type AppStore = Store<RootState, AppAction>;

/** A store knows no watchers: whoever makes one hands them to `watch` before anything is dispatched. */
export function createStore(appState = appStateMiddleware) {
  const watchers = createSagaMiddleware({ onError: logError });
  const store: AppStore = configureStore({
    reducer: rootReducer,
    // The toolkit's own checks would walk every error and record that an action carries.
    middleware: () => new Tuple(watchers),
    // Outermost, so that what it dispatches reaches the watchers too.
    enhancers: (defaults) => new Tuple(appState, ...defaults({ autoBatch: false })),
    // The state holds the session's token, which a browser extension has no business to see.
    devTools: false,
  });
  return { store, watch: watchers.run };
}
