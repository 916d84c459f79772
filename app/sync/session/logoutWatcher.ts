import { call, put, race, select, take, takeLatest } from 'typed-redux-saga';

import { operatorServer } from '@/client/operatorServer';
import i18n from '@/i18n';
import { isCancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { showAlert } from '@/platform/alert';
import { Refusal } from '@/platform/refusal';
import { appStart, ROOT_INSIDE, ROOT_LOADING } from '@/store/actions/app';
import { encryptionInit, encryptionStop } from '@/store/actions/encryption';
import type { deleteUser, logout } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';
import { LOGIN, LOGOUT, SERVER, USER } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';

import { getContext, type ServerContext } from '../context';
import { forgetServer, forgetSession } from './forgetServer';
import { hasSessionEnded } from './loginRefusal';
import { offerServer } from './offerServer';
import { isTurned, openOutside, speakDeviceLanguage } from './openApp';
import { findServerWithUser } from './storedSession';

const selectServer = (state: RootState) => state.server.server;

/** Whoever has opened another server while one was slow to end the session stays there. */
function* hasGoneOn(from: string) {
  return (yield* select(selectServer)) !== from;
}

function* showLoggingOut() {
  yield* put(encryptionStop());
  yield* put(appStart({ root: ROOT_LOADING, text: i18n.t('Logging_out') }));
}

const tellLoggedOut = () =>
  new Promise<void>((resolve) =>
    showAlert({
      title: i18n.t('Oops'),
      message: i18n.t('Logged_out_by_server'),
      buttons: [{ text: 'OK', onPress: () => resolve() }],
    }),
  );

/** Tells why the session is over, and leads back to the login of the same server. */
function* explainForcedLogout(server: string) {
  yield* speakDeviceLanguage();
  const isRead = tellLoggedOut();
  // The new start would take the words away.
  if (isTurned()) yield* call(() => isRead);
  if (server === operatorServer() || isTurned()) {
    // Its first screen goes there by itself.
    yield* openOutside();
    return;
  }
  yield* race([
    // However long its screen takes, whose code a slow network may still bring: the user would be left without the address.
    call(offerServer, server),
    // The user was faster.
    take([SERVER.REQUEST, SERVER.SELECT_REQUEST, LOGIN.REQUEST, LOGIN.REGISTER_REQUEST]),
  ]);
}

function* handleLogout({ forcedByServer }: ReturnType<typeof logout>) {
  try {
    const server = yield* select(selectServer);
    yield* showLoggingOut();
    if (server && forcedByServer) {
      yield* call(forgetSession, server);
      if (!(yield* hasGoneOn(server))) yield* explainForcedLogout(server);
      return;
    }
    if (server) yield* call(forgetServer, server);
    if (yield* hasGoneOn(server)) return;
    const next = yield* call(findServerWithUser);
    if (next) yield* put(selectServerRequest(next));
    else yield* openOutside();
  } catch (error) {
    logError(error);
    yield* openOutside();
  }
}

type Login = ReturnType<typeof deleteUser>['token'];

/** The answer to a deletion may get lost: the session then tells whether the account is still there. */
async function deleteAccount(context: ServerContext, token: Login) {
  try {
    await context.client.deleteUser({ token });
  } catch (error) {
    if (error instanceof Refusal || isCancelled(error)) throw error;
    if (!(await hasSessionEnded(context, { id: token.uid, token: token.token }))) throw error;
  }
}

function* handleDeleteUser({ token }: ReturnType<typeof deleteUser>) {
  const context = getContext();
  const server = yield* select(selectServer);
  yield* showLoggingOut();
  // The server ends it with the account, before it has answered: that is no logout to explain.
  context?.client.disconnect();
  try {
    if (context) yield* call(deleteAccount, context, token);
  } catch (error) {
    if (yield* hasGoneOn(server)) return;
    // The account is still there, and so is its session.
    context?.client.connect();
    yield* put(appStart({ root: ROOT_INSIDE }));
    yield* put(encryptionInit());
    showFailure(error);
    return;
  }
  if (context) yield* call(forgetServer, context.server);
  if (!(yield* hasGoneOn(server))) yield* openOutside();
}

export function* logoutWatcher() {
  yield* takeLatest(LOGOUT, handleLogout);
  yield* takeLatest(USER.DELETE_USER, handleDeleteUser);
}
