import { call, put, select, takeLatest } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import { appInit } from '@/store/actions/app';
import type { deepLinkingOpen } from '@/store/actions/deepLinking';
import { DEEP_LINKING } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';

/** A link that leads nowhere leaves the app as it is, or has it start as ever. */
export function* fallbackNavigation() {
  const root = yield* select((state: RootState) => state.app.root);
  if (!root) yield* put(appInit());
}

function* follow({ params, isNotification }: ReturnType<typeof deepLinkingOpen>) {
  try {
    const { handleOpen } = yield* call(() => import('./handleOpen'));
    yield* handleOpen(params, isNotification);
  } catch (error) {
    logError(error);
    yield* fallbackNavigation();
  }
}

/** Follows links to the app and opened notifications, each until the next one. */
export function* deepLinkingWatcher() {
  yield* takeLatest(DEEP_LINKING.OPEN, follow);
}
