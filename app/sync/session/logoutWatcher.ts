import { call, delay, put, select, takeLatest } from 'typed-redux-saga';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { logError } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import { LOGOUT, USER } from '@/store/actionTypes';
import { appStart, ROOT_INSIDE, ROOT_LOADING, ROOT_OUTSIDE } from '@/store/actions/app';
import { encryptionInit, encryptionStop } from '@/store/actions/encryption';
import type { deleteUser, logout } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';
import type { RootState } from '@/store/rootReducer';

import { getContext } from '../context';
import { forgetServer } from './forgetServer';
import { findServerWithUser } from './storedSession';

/** For the screens to change over before the next step. */
const PAUSE = 300;

const selectServer = (state: RootState) => state.server.server;

function* showLoggingOut() {
  yield* put(encryptionStop());
  yield* put(appStart({ root: ROOT_LOADING, text: i18n.t('Logging_out') }));
}

/** Tells why the session is over, and offers the same server again. */
function* explainForcedLogout(server: string) {
  yield* put(appStart({ root: ROOT_OUTSIDE }));
  showErrorAlert(i18n.t('Logged_out_by_server'), i18n.t('Oops'));
  yield* delay(PAUSE);
  NavigationService.navigate('NewServerView');
  yield* delay(PAUSE);
  AppEventEmitter.emit('NewServer', { server });
}

function* handleLogout({ forcedByServer }: ReturnType<typeof logout>) {
  try {
    const server = yield* select(selectServer);
    yield* showLoggingOut();
    if (server) yield* call(forgetServer, server);
    if (server && forcedByServer) {
      yield* explainForcedLogout(server);
      return;
    }
    const next = yield* call(findServerWithUser);
    yield* put(next ? selectServerRequest(next) : appStart({ root: ROOT_OUTSIDE }));
  } catch (error) {
    logError(error);
    yield* put(appStart({ root: ROOT_OUTSIDE }));
  }
}

function* handleDeleteUser({ token }: ReturnType<typeof deleteUser>) {
  const context = getContext();
  yield* showLoggingOut();
  try {
    if (context) yield* call(context.client.deleteUser, { token });
  } catch (error) {
    // The account is still there, and so is its session.
    yield* put(appStart({ root: ROOT_INSIDE }));
    yield* put(encryptionInit());
    showFailure(error);
    return;
  }
  if (context) yield* call(forgetServer, context.server);
  yield* put(appStart({ root: ROOT_OUTSIDE }));
}

export function* logoutWatcher() {
  yield* takeLatest(LOGOUT, handleLogout);
  yield* takeLatest(USER.DELETE_USER, handleDeleteUser);
}
