import { applyMiddleware, compose, legacy_createStore, type Store, type StoreEnhancer } from 'redux';
import createSagaMiddleware from 'redux-saga';

import { logError } from '@/lib/log';

import type { AppAction } from './actions';
import { appStateMiddleware } from './appStateMiddleware';
import { rootReducer, type RootState } from './rootReducer';

export type AppStore = Store<RootState, AppAction>;

/** A store knows no watchers: whoever makes one hands them to `watch` before anything is dispatched. */
export function createStore(appState = appStateMiddleware) {
  const watchers = createSagaMiddleware({ onError: logError });
  // The application state is outermost, so that what it dispatches reaches the watchers too.
  const enhancer: StoreEnhancer = compose(appState, applyMiddleware(watchers));
  const store: AppStore = legacy_createStore(rootReducer, undefined, enhancer);
  return { store, watch: watchers.run };
}
