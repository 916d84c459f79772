import { rootWatcher } from '@/shell/watchers';

import { createStore, type AppStore } from './createStore';

export { useAppDispatch, useAppSelector } from './hooks';
export type { RootState } from './rootReducer';

/** The one store of the app. Modules that watchers use may import it, but only use it inside functions. */
export const store: AppStore = createStore(function* () {
  // Looked up when it runs: while modules load in a circle, the import may still be empty here.
  yield* rootWatcher();
});
