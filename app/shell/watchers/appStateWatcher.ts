import { call, select, takeLatest } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import { APP_STATE } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import { getContext } from '@/sync/context';

/** Logged in and connected to a server that is not just being changed. */
const isSettled = ({ login, server }: RootState) =>
  login.isAuthenticated &&
  !login.isFetching &&
  !server.connecting &&
  !server.loading &&
  !server.changingServer;

function* handleForeground() {
  const context = getContext();
  if (!context || !(yield* select(isSettled))) return;
  try {
    context.client.checkAndReopen();
    yield* call(context.client.setUserPresenceOnline);
  } catch (error) {
    logError(error);
  }
}

function* handleBackground() {
  const context = getContext();
  if (!context || !(yield* select(isSettled))) return;
  try {
    yield* call(context.client.setUserPresenceAway);
  } catch (error) {
    logError(error);
  }
}

export function* appStateWatcher() {
  yield* takeLatest(APP_STATE.FOREGROUND, handleForeground);
  yield* takeLatest(APP_STATE.BACKGROUND, handleBackground);
}
