import { deviceLanguage, isRTL, setLanguage } from '@/i18n';
import { Cancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CURRENT_SERVER } from '@/lib/storageKeys';
import { Failure } from '@/platform/failure';
import { layoutDirection } from '@/platform/layoutDirection';
import { store } from '@/store';
import { clearSettings } from '@/store/actions/settings';
import { shareSelectServer, shareSetSettings, shareSetUser } from '@/store/actions/share';
import { getUserSelector } from '@/store/selectors';
import { isCurrent, type ServerContext, setContext } from '@/sync/context';
import { getEncryption } from '@/sync/encryption/Encryption';
import { setUpKeys } from '@/sync/encryption/ownKeys';
import { localAuthenticate } from '@/sync/screenLock/localAuthentication';
import { createServerContext } from '@/sync/session/createServerContext';
import { showStoredData } from '@/sync/session/loadServerData';
import { leaveServer } from '@/sync/session/openServer';
import { openDataFor } from '@/sync/session/personalData';
import {
  findServerRecord,
  findServerWithUser,
  readNewServer,
  readStoredUser,
  readUserId,
} from '@/sync/session/storedSession';

const AVATARS_ARE_LOCKED = 'Accounts_AvatarBlockUnauthenticatedAccess';

/** The choice that counts: a start that another one has overtaken changes nothing. */
let latestStart = 0;

/** The server in whose rooms the window opens: the app's current one, if somebody is logged in there. */
export async function findFirstServer(): Promise<string | undefined> {
  const current = await PreferenceStore.getStringAsync(CURRENT_SERVER);
  const server = current && (await readUserId(current)) ? current : await findServerWithUser();
  return server && (await findServerRecord(server)) ? server : undefined;
}

/**
 * Has the window send to a server, as the user who is logged in there. Its own lock comes first. The rooms are those that are
 * stored; the connection is not waited for.
 */
export async function shareExtensionInit(server: string): Promise<void> {
  const start = ++latestStart;
  await localAuthenticate(server);
  const [record, user, { basicAuth }] = await Promise.all([
    findServerRecord(server),
    readStoredUser(server),
    readNewServer(server),
  ]);
  if (user?.id) await openDataFor(server, user.id);
  if (start !== latestStart) return;

  leaveServer();
  store.dispatch(clearSettings());
  store.dispatch(shareSelectServer({ server, version: record?.version }));
  store.dispatch(shareSetUser(user ?? null));
  const context = createServerContext(server, basicAuth);
  setContext(context);

  await showStoredData(context);
  // Open screens can't turn round.
  const language = user?.language ?? deviceLanguage;
  if (isRTL(language) === layoutDirection.isRTL()) {
    await setLanguage(language).catch(logError);
  }
  if (!isCurrent(context)) return;
  store.dispatch(shareSetSettings({ [AVATARS_ARE_LOCKED]: store.getState().settings[AVATARS_ARE_LOCKED] }));
  context.client.connect();
  if (user) logIn(context).catch(logError);
}

const logins = new WeakMap<ServerContext, Promise<void>>();

/** Resumes the stored session. To be awaited before anything is sent; one that failed is tried again. */
export async function logIn(context: ServerContext): Promise<void> {
  const login =
    logins.get(context) ??
    resume(context).catch((error) => {
      logins.delete(context);
      throw error;
    });
  logins.set(context, login);
  await login;
  await findKeys(context);
}

async function resume(context: ServerContext) {
  if (!isCurrent(context)) throw new Cancelled();
  const { id, token } = getUserSelector(store.getState());
  if (!id || !token) throw new Failure('Not_logged');
  const user = await context.client.login({ resume: token });
  // Nothing may be sent from somebody else's account.
  if (user.id !== id) throw new Failure('Not_logged');
}

/** Looks each time until they are there: the user may have entered the password in the app meanwhile. */
async function findKeys(context: ServerContext) {
  const { id } = getUserSelector(store.getState());
  if (!id || getEncryption(context).hasKeys) return;
  const record = await findServerRecord(context.server);
  // Where the keys are missing, only encrypted rooms can't be written to.
  if (record?.E2E_Enable) await setUpKeys(context, id).catch(logError);
}

/** Leaves nothing of the server for the next time that the window opens. */
export function closeShareExtension() {
  latestStart++;
  leaveServer();
  store.dispatch(shareSelectServer({}));
}
