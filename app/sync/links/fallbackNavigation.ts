import { put, select } from 'typed-redux-saga';

import { appInit } from '@/store/actions/app';
import type { RootState } from '@/store/rootReducer';

/** A link that leads nowhere leaves the app as it is, or has it start as ever. */
export function* fallbackNavigation() {
  const root = yield* select((state: RootState) => state.app.root);
  if (!root) yield* put(appInit());
}
