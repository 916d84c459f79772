import type { ChatClient } from '@/client/ChatClient';
import { DatabaseManager, getDatabase, saveBatch } from '@/database';
import { logError } from '@/lib/log';
import { pause } from '@/lib/pause';
import { PreferenceStore } from '@/lib/preferenceStore';
import { BASIC_AUTH_KEY, CERTIFICATE_KEY, CURRENT_SERVER, INVITE_KEY, LEAVING_KEY } from '@/lib/storageKeys';
import { clientCertificate } from '@/platform/clientCertificate';
import { runInOnePage } from '@/platform/onePage';
import { shareBridge } from '@/platform/shareBridge';
import { store } from '@/store';

import { getContext, leaveContext, type ServerContext } from '../context';
import { findDrafts } from '../encryption/draftKeys';
import { getEncryption } from '../encryption/Encryption';
import { notePublished, readGeneratedPassword } from '../encryption/ownKeys';
import { callOffTexts } from '../messages/deliver';
import { liftLock } from '../screenLock/localAuthentication';
import { leaveChats } from '../screenLock/presence';
import { cancelUpload } from '../uploads';
import { clearCache } from './clearCache';
import { finishSession, noteEnd } from './endedSessions';
import { removeData, removeEncryptionKeys, removePerson } from './personalData';
import { findServerRecord, removeLogin } from './storedSession';

/** How long a server that doesn't answer may hold the user up. */
const SERVER_LIMIT = 5000;

const withinLimit = (work: Promise<unknown>) => Promise.race([work, pause(SERVER_LIMIT)]);

async function cancelUploads(context: ServerContext) {
  const uploads = await context.database.get('uploads').query().fetch().catch(logError);
  await Promise.all((uploads ?? []).map((upload) => cancelUpload(context, upload)));
}

/** Settled once the server knows of it, or has taken too long. */
type Ending = { isTold: Promise<unknown> };

/**
 * Calls off what is on its way, and ends the session as far as that goes now. Where the server isn't open, as behind its lock or
 * after the app was closed, the next connection does it.
 */
async function endSession(server: string, client?: ChatClient): Promise<Ending | undefined> {
  const session = await noteEnd(server, client);
  if (!client) return undefined;
  client.abort();
  client.abortTexts();
  client.disconnect();
  if (!session) return { isTold: Promise.resolve() };
  const { isTold, isFinished } = finishSession(session, client);
  isFinished.catch(logError);
  return { isTold: withinLimit(isTold.catch(() => {})) };
}

/** The next start is to lead nowhere else than where the user has gone meanwhile, here or in another page. */
async function forgetCurrent(server: string) {
  if ((await PreferenceStore.getStringAsync(CURRENT_SERVER)) !== server) return;
  const { server: chosen } = store.getState().server;
  if (!chosen || chosen === server) await PreferenceStore.removeItem(CURRENT_SERVER);
}

const leaving = new Set<string>();

/** Whether the user is being logged out of a server. What is still there of the session is to let nobody in again. */
export const isBeingLeft = (server: string) => leaving.has(server);

const whileLeaving = (forget: (server: string) => Promise<void>) => async (server: string) => {
  leaving.add(server);
  try {
    await forget(server);
  } finally {
    leaving.delete(server);
  }
};

/** Takes a server out of use. Answers what was at work for it. */
async function leave(server: string): Promise<ServerContext | undefined> {
  callOffTexts(server);
  if (getContext()?.server !== server) return undefined;
  const context = leaveContext();
  // Nobody has its chats before them any more, which the next one to come would count as.
  await leaveChats();
  return context;
}

/**
 * Forgets a session that the user did not end, and the chats with it: the device may be lost. Only what was typed and not
 * sent yet stays, until the same person logs in again or another has it removed.
 */
export const forgetSession = whileLeaving(async (server) => {
  // A reset of the user's keys ends all sessions. Those of this device must not come back then.
  await notePublished(server, true);
  const context = await leave(server);
  const ending = await endSession(server, context?.client);
  // Before the files go that nobody needs.
  await shareBridge.forget().catch(logError);
  await clearCache(server).catch(logError);
  // What was still on its way comes too late.
  getDatabase(server).end();
  await removeLogin(server);
  // Without a password that the user has saved, the keys could not be opened again, nor without them a room's only key.
  const isOnlyCopy = !!(await readGeneratedPassword(server)) || (await findDrafts(server)).length > 0;
  if (!isOnlyCopy) await removeEncryptionKeys(server);
  await forgetCurrent(server);
  liftLock(server);
  await ending?.isTold;
});

/** Another page that starts meanwhile lets this one end it. */
const inOnePage = (job: () => Promise<void>) => runInOnePage('logout', job);

/** Ends the session on the server, and leaves nothing of it on the device. */
export const forgetServer = whileLeaving(async (server) => {
  let ending: Ending | undefined;
  await inOnePage(async () => {
    // The app may end in the midst.
    await PreferenceStore.setStringAsync(LEAVING_KEY, server).catch(logError);
    ending = await leaveNothing(server);
    await PreferenceStore.removeItem(LEAVING_KEY);
  });
  await ending?.isTold;
  // Until then the server may have asked for it.
  await clientCertificate.setCertificate(null, server).catch(logError);
});

/** Whether the user is logging out of a server, be it in another page. */
export const isLogoutUnderWay = async (server: string) =>
  (await PreferenceStore.getStringAsync(LEAVING_KEY)) === server;

/** Answers once no page is logging out of a server any more: that would take along whoever logs in there meanwhile. */
export async function awaitLogout(server: string) {
  if (await isLogoutUnderWay(server)) await inOnePage(async () => {});
}

/** Ends a logout that the end of the app has cut off: to be awaited at the start, before anybody is let in. */
export async function finishLogout() {
  if (!(await PreferenceStore.getStringAsync(LEAVING_KEY))) return;
  await inOnePage(async () => {
    const server = await PreferenceStore.getStringAsync(LEAVING_KEY);
    if (server) await leaveNothing(server);
    await PreferenceStore.removeItem(LEAVING_KEY);
  });
}

/** Doesn't wait for the server to hear of it: until the chats are gone, the user's other pages go on showing them. */
async function leaveNothing(server: string): Promise<Ending | undefined> {
  const context = await leave(server);
  if (context) {
    await cancelUploads(context);
    await withinLimit(getEncryption(context).handedOver);
  }
  const ending = await endSession(server, context?.client);

  const remove = (key: string) => PreferenceStore.removeItem(key);
  // No step may keep the others from running.
  const run = async (...steps: (() => Promise<unknown>)[]) => {
    const results = await Promise.allSettled(steps.map((step) => step()));
    for (const result of results) if (result.status === 'rejected') logError(result.reason);
  };
  await run(
    () => removePerson(server),
    () => remove(`${BASIC_AUTH_KEY}-${server}`),
    () => remove(`${CERTIFICATE_KEY}-${server}`),
    () => remove(`${INVITE_KEY}-${server}`),
    () => forgetCurrent(server),
  );
  // Other pages begin anew when the chats go, and must not find the session then.
  await run(
    () => removeServerRecord(server),
    () => removeData(server),
  );
  return ending;
}

async function removeServerRecord(server: string) {
  const record = await findServerRecord(server);
  await saveBatch(DatabaseManager.servers, () => [record?.prepareDestroyPermanently()]);
}
