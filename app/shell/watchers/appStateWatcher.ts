/*
 * Locks the app and reports the user's presence as the app comes to the front or goes to the back.
 * Both handlers read the store through `isSettled` before they turn to the client, and log what
 * fails, so that one error does not end the watching.
 */
import { call, select, takeLatest } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import { push } from '@/platform/push';
import { ROOT_INSIDE } from '@/store/actions/app';
import { APP_STATE } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import { getContext } from '@/sync/context';
import { localAuthenticate } from '@/sync/screenLock/localAuthentication';
import { leaveChats } from '@/sync/screenLock/presence';

/** Logged in and connected to a server that is not just being changed. */
const isSettled = ({ login, server }: RootState) =>
  login.isAuthenticated &&
  !login.isFetching &&
  !server.connecting &&
  !server.loading &&
  !server.changingServer;

function* handleForeground() {
  const context = getContext();
  if (!context) return;
  try {
    const { app } = yield* select((state: RootState) => state);
    // The lock needs no connection, nor does the connection wait for the lock.
    if (yield* select(isSettled)) context.client.checkAndReopen();
    if (app.root === ROOT_INSIDE) yield* call(localAuthenticate, context.server);
    push.resetBadge();
    // Asked anew, since the login or the server may have changed while the user was unlocking the
    // app.
    if (yield* select(isSettled)) yield* call(context.client.setUserPresenceOnline);
  } catch (error) {
    logError(error);
  }
}

function* handleBackground() {
  try {
    yield* call(leaveChats);
    const context = getContext();
    if (context && (yield* select(isSettled))) yield* call(context.client.setUserPresenceAway);
  } catch (error) {
    logError(error);
  }
}

/**
 * Each `takeLatest` cancels an earlier run of its own handler only: going to the background does
 * not stop a foreground run that still waits for the unlocking.
 */
export function* appStateWatcher() {
  yield* takeLatest(APP_STATE.FOREGROUND, handleForeground);
  yield* takeLatest(APP_STATE.BACKGROUND, handleBackground);
}
