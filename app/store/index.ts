import { createStore } from './createStore';

export { useAppDispatch, useAppSelector } from './hooks';
export type { RootState } from './rootReducer';

/** The one store of the app. */
export const { store, watch } = createStore();
