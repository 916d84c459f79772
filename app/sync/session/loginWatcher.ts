import { Q } from '@nozbe/watermelondb';
import { call, delay, put, race, select, take, takeLatest } from 'typed-redux-saga';

import { DatabaseManager, saveBatch } from '@/database';
import { isRTL, setLanguage } from '@/i18n';
import { Cancelled, isCancelled } from '@/lib/cancelled';
import { events, logError, logEvent } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CURRENT_SERVER } from '@/lib/storageKeys';
import { layoutDirection } from '@/platform/layoutDirection';
import { system } from '@/platform/system';
import { setActiveUsers } from '@/store/actions/activeUsers';
import { appStart, ROOT_INSIDE, ROOT_LOADING, ROOT_NEW_SERVER, ROOT_SET_USERNAME } from '@/store/actions/app';
import { inquiryRequest, inquiryReset } from '@/store/actions/inquiry';
import { inviteLinksClear, inviteLinksRequest } from '@/store/actions/inviteLinks';
import {
  loginCancel,
  loginFailure,
  loginRequest,
  loginSuccess,
  logout,
  setUser,
  type registerRequest,
} from '@/store/actions/login';
import { serverFinishAdd } from '@/store/actions/server';
import { LOGIN, USER } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import { isOmnichannelStatusAvailable } from '@/store/selectors';
import type { User } from '@/store/types';

import { getContext, isCurrent, type ServerContext } from '../context';
import { isInviteAwaited } from '../rooms/inviteLife';
import { forgetPasscode } from '../screenLock/forgetPasscode';
import { localAuthenticate } from '../screenLock/localAuthentication';
import { getSettings } from '../settings/serverSettings';
import { catchUp } from './catchUp';
import { enteredContext, requireContext } from './enteredContext';
import { awaitLogout, isLogoutUnderWay } from './forgetServer';
import { leavesServer } from './leavesServer';
import { endsLogin } from './loginRefusal';
import { offerRestart } from './offerRestart';
import { openApp } from './openApp';
import { giveDataTo } from './personalData';
import { readStoredUser, readUserId, removeLogin, storeSession } from './storedSession';
import { getWish } from './wantedLogin';

const RESUME_AGAIN_AFTER = 10_000;
/** For the settings, of which only the lock has a say in a login. Where they come later, it closes over the chats. */
const SETTINGS_LIMIT = 5000;

/**
 * What a code was exchanged for, until a login with it has succeeded or was refused: the code is used up by then. In memory
 * alone.
 */
let exchanged: { key: string; authToken: string } | undefined;

function* exchangeCode(context: ServerContext, credentials: { mobile: string; code: string }) {
  const key = JSON.stringify([context.server, credentials.mobile, credentials.code]);
  if (exchanged?.key !== key) {
    const { authToken } = yield* call(context.client.loginWithSMS, credentials);
    exchanged = { key, authToken };
  }
  return exchanged.authToken;
}

/** Else a login would count for the server that the user has gone to meanwhile, and its token be sent there. */
function requireCurrent(context: ServerContext) {
  if (!isCurrent(context)) throw new Cancelled();
}

async function rememberUsername(server: string, username: string) {
  const table = DatabaseManager.servers.get('servers_history');
  const [record] = await table.query(Q.where('url', server)).fetch();
  if (!record) return;
  await saveBatch(DatabaseManager.servers, () => [
    record.prepareUpdate((row) => void (row.username = username)),
  ]);
}

/** For the next start, unless the user turns back in this moment. */
async function keepLogin(server: string, user: User) {
  const wish = getWish();
  await storeSession(server, user);
  if (wish.aborted) {
    await removeLogin(server);
    throw new Cancelled();
  }
  // Another page that has logged out since this one came here has the next start lead nowhere.
  await PreferenceStore.setStringAsync(CURRENT_SERVER, server);
}

type Way = { isResumed?: boolean; hasTypedPassword?: boolean };

/** Goes on with a user whom the server has let in: inside, or to the choice of a name first. */
function* welcome(context: ServerContext, user: User, { isResumed, hasTypedPassword }: Way = {}) {
  const { server, client } = context;
  if (user.username) {
    const root = yield* select((state: RootState) => state.app.root);
    // Only its settings tell whether the server wants the lock.
    if (root !== ROOT_INSIDE) yield* race([call(getSettings, context), delay(SETTINGS_LIMIT)]);
    if (!isResumed) yield* call(awaitLogout, server);
    requireCurrent(context);
    // With them goes the lock of a former user, who alone could open it.
    yield* call(giveDataTo, server, user);
    requireCurrent(context);
    if (root !== ROOT_INSIDE) {
      // It may be forgotten, and would keep them out for good. Other ways in may be open to anybody who holds the device.
      if (hasTypedPassword) yield* call(() => forgetPasscode(server).catch(logError));
      yield* call(localAuthenticate, server);
    }
    yield* call(() => rememberUsername(server, user.username!).catch(logError));
    requireCurrent(context);
    // Where the device has no room for it, the form has to say so. A session that goes on does so without.
    if (!isResumed) {
      try {
        yield* call(keepLogin, server, user);
      } catch (error) {
        client.giveUpLogin();
        throw error;
      }
      requireCurrent(context);
    }
    yield* put(loginSuccess(user, !isResumed));
  } else {
    yield* put(serverFinishAdd());
    yield* put(setUser(user));
    yield* put(appStart({ root: ROOT_SET_USERNAME }));
  }
}

/** A session that the server has ended is over, unless the same user has logged in anew in another page. */
function* resumeRenewed(refused: ReturnType<typeof loginRequest>['credentials']) {
  const context = getContext();
  const stored = context && (yield* call(() => readStoredUser(context.server).catch(logError)));
  const { login } = yield* select((state: RootState) => state);
  // Whoever has logged out or gone on meanwhile has nothing to be told, and the next form nothing to wait for.
  if (!context || !isCurrent(context) || !login.user.id) {
    yield* put(loginCancel());
    return;
  }
  const isRenewed = 'resume' in refused && stored?.token !== refused.resume && stored?.id === login.user.id;
  // Whoever has logged in since, in another page, must not lose their session with this one.
  const isOthers = !!stored?.token && stored.id !== login.user.id;
  // Who logs out there has nothing to be told either: the server only did as they wanted.
  if (isOthers || (yield* call(isLogoutUnderWay, context.server))) {
    system.restartApp();
    return;
  }
  if (!stored?.token || !isRenewed) {
    yield* put(logout(true));
    return;
  }
  yield* put(setUser(stored));
  yield* put(loginRequest({ resume: stored.token }, true, stored.isFromWebView));
}

function* logIn(request: ReturnType<typeof loginRequest>) {
  const { credentials, logoutOnError = false, isFromWebView = false } = request;
  // A token or another service's word is for the server at hand, and must not wait for the next.
  const isTyped = !('resume' in credentials || 'external' in credentials);
  logEvent(events.LOGIN_DEFAULT_LOGIN);
  try {
    const context = isTyped ? yield* enteredContext() : requireContext();
    const { client } = context;
    if ('code' in credentials) {
      const resume = yield* exchangeCode(context, credentials);
      requireCurrent(context);
      yield* put(loginRequest({ resume }, false, false));
      return;
    }
    let user: User;
    if ('resume' in credentials) {
      const { id } = yield* select((state: RootState) => state.login.user);
      user = yield* call(client.login, credentials, isFromWebView);
      if (logoutOnError && user.id !== id) {
        // The user would write from somebody else's account without knowing.
        yield* put(logout(true));
        return;
      }
    } else if ('external' in credentials) {
      user = yield* call(client.loginOAuthOrSso, credentials.external, isFromWebView);
    } else user = yield* call(client.loginWithPassword, credentials);
    requireCurrent(context);
    yield* welcome(context, user, { isResumed: logoutOnError, hasTypedPassword: 'password' in credentials });
  } catch (failure) {
    if (logoutOnError && endsLogin(failure)) {
      yield* resumeRenewed(credentials);
      return;
    }
    if (endsLogin(failure)) exchanged = undefined;
    logEvent(events.LOGIN_DEFAULT_LOGIN_F);
    yield* put(loginFailure(failure));
    if (logoutOnError && !isCancelled(failure)) {
      const { again } = yield* race({
        again: delay(RESUME_AGAIN_AFTER),
        left: take(leavesServer),
      });
      if (again) yield* put(request);
    }
  }
}

/** The carrier vouches for the phone's number; the server answers with the account that belongs to it. */
function* registerNumber({ token }: ReturnType<typeof registerRequest>) {
  try {
    const context = yield* enteredContext();
    const user = yield* call(context.client.loginWithNumber, token);
    requireCurrent(context);
    yield* welcome(context, user);
  } catch (failure) {
    yield* put(loginFailure(failure));
  }
}

/** A login that somebody asked for is given up with its form. A stored session belongs to none. */
function* handleLogin(request: ReturnType<typeof loginRequest | typeof registerRequest>) {
  if ('logoutOnError' in request && request.logoutOnError) {
    yield* logIn(request);
    return;
  }
  const { isGivenUp } = yield* race({
    isEnded: 'credentials' in request ? call(logIn, request) : call(registerNumber, request),
    isGivenUp: take(LOGIN.CANCEL),
  });
  if (isGivenUp) getContext()?.client.giveUpLogin();
}

function* enter(context: ServerContext, { user, isStored }: ReturnType<typeof loginSuccess>) {
  // Before the server is asked, whose answer on the user's own status is newer.
  yield* put(setUser(user));
  catchUp(context);
  // Once another page has logged them out, or let somebody else in, this one still runs until it has begun anew.
  const isStillTheirs = !isStored && (yield* call(readUserId, context.server)) === user.id;
  if (isStillTheirs) yield* call(storeSession, context.server, user);
  const { app, server, inviteLinks } = yield* select((state: RootState) => state);
  // A connection that is renewed meanwhile doesn't take the user away from adding another server.
  const isElsewhere = app.root === ROOT_NEW_SERVER || app.root === ROOT_LOADING;
  if (isElsewhere && server.previousServer === context.server) return;
  if (server.adding) yield* put(serverFinishAdd());
  if (server.adding || app.root !== ROOT_INSIDE) yield* openApp(ROOT_INSIDE);
  // Of an invitation that was opened before the login.
  const { token, openedAt } = inviteLinks;
  if (!token || inviteLinks.server !== context.server) return;
  yield* put(isInviteAwaited(openedAt) ? inviteLinksRequest(token) : inviteLinksClear(context.server));
}

/** Only leaving the server ends this early; a further login starts it anew. */
function* handleLoginSuccess(action: ReturnType<typeof loginSuccess>) {
  const context = getContext();
  exchanged = undefined;
  if (!context) return;
  try {
    yield* race({
      entered: call(enter, context, action),
      left: take(leavesServer),
    });
  } catch (error) {
    logError(error);
  }
}

function* handleSetUser({ user }: ReturnType<typeof setUser>) {
  const { app, login } = yield* select((state: RootState) => state);
  const { id } = login.user;
  // Open screens can't turn round: a language that runs the other way waits for the next start.
  const { language } = user;
  if (language && (app.root !== ROOT_INSIDE || isRTL(language) === layoutDirection.isRTL())) {
    setLanguage(language).catch((error) => {
      logError(error);
      return offerRestart();
    });
  }
  if (user.status && id) {
    yield* put(setActiveUsers({ [id]: { status: user.status, statusText: user.statusText } }));
  }
  if (user.statusLivechat) {
    yield* put(isOmnichannelStatusAvailable(user) ? inquiryRequest() : inquiryReset());
  }
}

export function* loginWatcher() {
  yield* takeLatest([LOGIN.REQUEST, LOGIN.REGISTER_REQUEST], handleLogin);
  yield* takeLatest(LOGIN.SUCCESS, handleLoginSuccess);
  yield* takeLatest(USER.SET, handleSetUser);
}
