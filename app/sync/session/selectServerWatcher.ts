import { Q } from '@nozbe/watermelondb';
import coerce from 'semver/functions/coerce';
import valid from 'semver/functions/valid';
import { call, put, race, select, take, takeLatest } from 'typed-redux-saga';

import { getLoginServices, getServerInfo, getWebsocketInfo, type NewServer } from '@/client/serverCheck';
import { DatabaseManager, prepareCreate, saveBatch, ServerRecord } from '@/database';
import i18n, { deviceLanguage, languageSettled, setLanguage } from '@/i18n';
import { logError, logServerVersion } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CURRENT_SERVER } from '@/lib/storageKeys';
import { NavigationService } from '@/navigation/NavigationService';
import { dismissAlert, showAlert } from '@/platform/alert';
import { appStart, ROOT_INSIDE, ROOT_LOADING, ROOT_OUTSIDE } from '@/store/actions/app';
import { encryptionStop } from '@/store/actions/encryption';
import { inquiryReset } from '@/store/actions/inquiry';
import { logout, setLoginServices, setUser } from '@/store/actions/login';
import {
  selectServerFailure,
  selectServerRequest,
  selectServerSuccess,
  serverFailure,
  type serverRequest,
} from '@/store/actions/server';
import { clearSettings } from '@/store/actions/settings';
import { SERVER } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import type { User } from '@/store/types';

import { getContext, isCurrent, type ServerContext } from '../context';
import { getLoginSettings } from '../settings/serverSettings';
import { showStoredData } from './loadServerData';
import { locateServer } from './locateServer';
import { openStoredSession } from './lockedSession';
import { openApp } from './openApp';
import { leaveServer, openServer } from './openServer';
import { openDataFor } from './personalData';
import { findServerRecord, readNewServer, readStoredUser } from './storedSession';

/** Its own record has to be there before anything of the server is stored in it, from wherever that comes first. */
async function rememberServer(server: string): Promise<ServerRecord> {
  const known = await findServerRecord(server);
  if (known) return known;
  const created = prepareCreate(DatabaseManager.servers.get('servers'), server, () => {});
  await saveBatch(DatabaseManager.servers, () => [created]);
  return created;
}

async function storeVersion(server: string, version: string) {
  const record = await rememberServer(server);
  await saveBatch(DatabaseManager.servers, () => [
    record.prepareUpdate((row) => void (row.version = valid(version) ?? coerce(version)?.version ?? null)),
  ]);
}

async function rememberAddress(server: string) {
  const table = DatabaseManager.servers.get('servers_history');
  if (await table.query(Q.where('url', server)).fetchCount()) return;
  await saveBatch(DatabaseManager.servers, () => [table.prepareCreate((row) => void (row.url = server))]);
}

/** The dialog that tells why the last check failed. */
let failureAlert = 0;

/** Checks an address that the user wants to enter, and says what is wrong with it. Answers the server that it leads to. */
async function checkNewServer(asked: NewServer, silent: boolean) {
  const info = await locateServer(asked);
  const newServer = info.success && info.goal ? await readNewServer(info.goal) : asked;
  const failure = info.success ? await getWebsocketInfo(newServer) : info;
  if (!info.success || !failure.success) {
    const message = 'message' in failure ? String(failure.message) : '';
    if (!silent) {
      failureAlert = showAlert({
        title: i18n.t('Oops'),
        message,
        buttons: [{ text: 'OK' }],
        cancelable: true,
      });
    }
    return undefined;
  }
  dismissAlert(failureAlert);
  await storeVersion(newServer.server, info.version ?? '');
  return { newServer, version: info.version };
}

function* handleServerRequest({ server: asked, silent }: ReturnType<typeof serverRequest>) {
  try {
    const found = yield* call(checkNewServer, yield* call(readNewServer, asked), silent);
    if (!found) {
      yield* put(serverFailure());
      return;
    }
    const { newServer, version } = found;
    const { server } = newServer;
    yield* put(setLoginServices(yield* call(getLoginServices, newServer)));
    yield* call(getLoginSettings, newServer);
    yield* call(rememberAddress, server);
    // Both at once: the login screen never shows what is meant for the server before.
    NavigationService.navigate('LoginView');
    yield* put(selectServerRequest(server, version, false));
  } catch (error) {
    logError(error);
    yield* put(serverFailure(error));
  }
}

/** A user who goes back to a server meanwhile stays there. */
function* watchServerRequest(action: ReturnType<typeof serverRequest>) {
  yield* race([call(handleServerRequest, action), take(SERVER.SELECT_REQUEST)]);
}

/** What the server says of its version now, else what was known before. */
async function refreshVersion(context: ServerContext, newServer: NewServer, known?: string | null) {
  const info = await getServerInfo(newServer);
  // After a logout, nothing of the server may be stored again.
  if (!isCurrent(context) || !info.success || !info.version) return known;
  await storeVersion(newServer.server, info.version);
  return info.version;
}

/** Merged into the store, it leaves nothing of a user that could reach another server. */
const withoutValues = (user: Partial<User>): Partial<User> =>
  Object.fromEntries(Object.keys(user).map((field) => [field, undefined]));

function* handleSelectServer({ server, version, fetchVersion }: ReturnType<typeof selectServerRequest>) {
  // At once, so that nothing which is under way for the former server can come in between.
  const isOther = getContext()?.server !== server;
  const former = yield* select((state: RootState) => state.login.user);
  if (isOther) {
    leaveServer();
    // Pictures of the new server would be asked for with the former one's login.
    yield* put(setUser(withoutValues(former)));
  }
  try {
    const newServer = yield* call(readNewServer, server);
    yield* put(inquiryReset());
    yield* call(PreferenceStore.setStringAsync, CURRENT_SERVER, server);

    const user = yield* call(readStoredUser, server);
    yield* call(rememberServer, server);
    if (user?.id) yield* call(openDataFor, server, user.id);
    // Its chats are shown from here on, connected or not.
    if (user && !(yield* openStoredSession(newServer, user))) {
      yield* put(selectServerFailure());
      yield* put(logout(true));
      return;
    }
    if (user) yield* put(clearSettings());
    // Before the connection is up: it resumes the session of the user that the store names.
    if (isOther) yield* put(encryptionStop());
    yield* put(setUser(user ?? {}));
    // Else the screens would go on in the language of the account on the server before.
    if (isOther && user && !user.language) setLanguage(deviceLanguage).catch(logError);
    const context = yield* call(openServer, server, newServer.basicAuth ?? null);
    yield* call(showStoredData, context);
    yield* call(languageSettled);
    // Whoever has logged in meanwhile is on the way inside already.
    const { token } = yield* select((state: RootState) => state.login.user);
    if (user) yield* openApp(ROOT_INSIDE);
    else if (!token) yield* openApp(ROOT_OUTSIDE);

    const present = fetchVersion ? yield* call(refreshVersion, context, newServer, version) : version;
    logServerVersion(present ?? '');
    yield* put(selectServerSuccess(server, present));
  } catch (error) {
    logError(error);
    yield* put(selectServerFailure());
    // Nothing else would end the launch picture, or the wait for another server.
    const root = yield* select((state: RootState) => state.app.root);
    if (!root || root === ROOT_LOADING) yield* put(appStart({ root: ROOT_OUTSIDE }));
  }
}

export function* selectServerWatcher() {
  yield* takeLatest(SERVER.REQUEST, watchServerRequest);
  yield* takeLatest(SERVER.SELECT_REQUEST, handleSelectServer);
}
