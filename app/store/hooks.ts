/*
 * Ties the react-redux hooks to this store's state and dispatch types, so that callers need not
 * annotate them.
 */
import { useDispatch, useSelector } from 'react-redux';

import type { AppStore } from './createStore';
import type { RootState } from './rootReducer';

export const useAppSelector = useSelector.withTypes<RootState>();
export const useAppDispatch = useDispatch.withTypes<AppStore['dispatch']>();
