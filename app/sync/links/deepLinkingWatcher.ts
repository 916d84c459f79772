/*
 * Hands the parameters of a dispatched link to `handleOpen` and catches what fails there, so that
 * one bad link doesn't end the watching.
 */
import { call, takeLatest } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import type { deepLinkingOpen } from '@/store/actions/deepLinking';
import { DEEP_LINKING } from '@/store/actionTypes';

import { offerRestart } from '../session/offerRestart';
import { fallbackNavigation } from './fallbackNavigation';

function* follow({ params, isNotification }: ReturnType<typeof deepLinkingOpen>) {
  try {
    // Loaded inside the try, so a failed import also leads to the log, the fallback and
    // `offerRestart`.
    const { handleOpen } = yield* call(() => import('./handleOpen'));
    yield* handleOpen(params, isNotification);
  } catch (error) {
    logError(error);
    yield* fallbackNavigation();
    yield* call(offerRestart);
  }
}

/** Follows links to the app and opened notifications, each until the next one. */
export function* deepLinkingWatcher() {
  yield* takeLatest(DEEP_LINKING.OPEN, follow);
}
