import type { ChatClient } from '@/client/ChatClient';
import { mayPass } from '@/lib/askAgain';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CERTIFICATE_KEY, ENDED_SESSIONS_KEY } from '@/lib/storageKeys';
import { clientCertificate } from '@/platform/clientCertificate';
import { inOrder } from '@/platform/inOrder';

import { hasSessionEnded, isServersWord, isUnauthorized } from './loginRefusal';
import {
  forgetRegistration,
  readRegistration,
  renewRegistrations,
  unregisterDevice,
} from './registeredDevice';
import { createStoredClient } from './storedClient';
import { readNewServer, readStoredUser } from './storedSession';

// A logout has to work without a connection. What the server must hear of it is kept like the login itself, until it has.

type EndedSession = {
  server: string;
  id: string;
  token: string;
  basicAuth?: string | null;
  certificate: string | null;
  /** By which the server reaches this device. */
  pushToken: string | null;
  /** The device itself has not given that token up yet. */
  isReachable: boolean;
  endedAt: number;
};

/** By then a server has ended the session by itself, or is no more. */
const KEPT_FOR = 90 * 24 * 60 * 60 * 1000;

type All = Record<string, EndedSession>;

const readAll = async () => (await PreferenceStore.getMapAsync<All>(ENDED_SESSIONS_KEY)) ?? {};

const runInOrder = inOrder();

const change = (edit: (all: All) => void) =>
  runInOrder(async () => {
    const all = await readAll();
    edit(all);
    if (Object.keys(all).length) await PreferenceStore.setMapAsync(ENDED_SESSIONS_KEY, all);
    else await PreferenceStore.removeItem(ENDED_SESSIONS_KEY);
  });

const keep = (session: EndedSession) => change((all) => void (all[session.token] = session));
const drop = ({ token }: EndedSession) => change((all) => void delete all[token]);

/** Notes that the session with a server is over, before anything of it is removed: the app may end at any time. */
export async function noteEnd(server: string, client?: ChatClient): Promise<EndedSession | undefined> {
  // The stored login may be a newer one, of another page. It is all there is where the server isn't open.
  const own = client?.getLogin();
  const stored = await readStoredUser(server);
  const [id, token] = own ? [own.userId, own.authToken] : [stored?.id, stored?.token];
  if (!id || !token) return undefined;
  const session = {
    ...(await readNewServer(server)),
    id,
    token,
    certificate: await PreferenceStore.getStringAsync(`${CERTIFICATE_KEY}-${server}`),
    pushToken: await readRegistration(server),
    isReachable: true,
    endedAt: Date.now(),
    // Where the app ended in the midst of this, only the former note still knows the device's token.
    ...(await readAll())[token],
  };
  // On a full disk it can still be ended now.
  await keep(session).catch(logError);
  await forgetRegistration(server).catch(logError);
  return session;
}

async function tellServer({ server, pushToken, ...session }: EndedSession, client: ChatClient) {
  /** Nobody knows better than the server whether there is anything left to end, once it has looked. */
  const unlessRefused = (call: Promise<unknown>) =>
    call.catch(async (error) => {
      if (!isServersWord(error) || mayPass(error)) throw error;
      // A gateway on the way may refuse everybody for a moment: that ends no session.
      if (isUnauthorized(error) && !(await hasSessionEnded({ client }, session))) throw error;
    });
  // Some phones keep their token: whoever has logged in there since goes on with it.
  const isOver = pushToken && pushToken !== (await readRegistration(server));
  if (isOver) await unlessRefused(client.removePushToken(pushToken));
  await unlessRefused(client.logout());
}

async function endNotifications(session: EndedSession) {
  if (!session.isReachable) return;
  await unregisterDevice().catch((error) => {
    // Phones without their maker's service have nothing to give up, and never answer otherwise.
    if (session.pushToken) throw error;
  });
  await change((all) => {
    const noted = all[session.token];
    if (noted) noted.isReachable = false;
  });
}

const endings = new Map<string, Promise<void>>();

/** Once, though the next connection may come meanwhile: a second end would take the next workspace's token away, too. */
function leaveDevice(session: EndedSession) {
  const { token } = session;
  const ending = endings.get(token) ?? endNotifications(session).finally(() => endings.delete(token));
  endings.set(token, ending);
  return ending;
}

/**
 * Ends a session for its server and for the notifications. Both reject where something is left for the next connection; a
 * phone without a network may take long to find that out.
 */
export function finishSession(session: EndedSession, client: ChatClient) {
  client.takeLogin({ userId: session.id, authToken: session.token });
  const isTold = tellServer(session, client);
  const isFinished = Promise.all([isTold, leaveDevice(session)]).then(() => drop(session));
  return { isTold, isFinished };
}

async function finishLater(session: EndedSession) {
  const { server, certificate, endedAt } = session;
  if (Date.now() - endedAt > KEPT_FOR) return drop(session);
  if (certificate) await clientCertificate.setCertificate(certificate, server);
  try {
    await finishSession(session, createStoredClient(session, session)).isFinished;
  } finally {
    // Back to what whoever uses the server now has chosen.
    if (certificate) await readNewServer(server);
  }
}

async function finishAll() {
  const sessions = Object.values(await readAll());
  await Promise.all(sessions.map((session) => finishLater(session).catch(logError)));
  await renewRegistrations();
}

/** For each new connection: what former logouts have left to do. */
export const finishLogouts = () => void finishAll().catch(logError);
