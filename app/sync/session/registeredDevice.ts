import type { ChatClient } from '@/client/ChatClient';
import { DatabaseManager } from '@/database';
import i18n from '@/i18n';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { PUSH_TOKEN_KEY } from '@/lib/storageKeys';
import { isFDroidBuild } from '@/platform/buildSettings';
import { inOrder } from '@/platform/inOrder';
import { push } from '@/platform/push';

import type { ServerContext } from '../context';
import { createStoredClient } from './storedClient';
import { readNewServer, readStoredUser } from './storedSession';

const keyOf = (server: string) => `${PUSH_TOKEN_KEY}-${server}`;

/** The token that a server was last told: it has to be named to take it back. */
export const readRegistration = (server: string) => PreferenceStore.getStringAsync(keyOf(server));
export const forgetRegistration = (server: string) => PreferenceStore.removeItem(keyOf(server));

/** A token that is asked for while the former one is given up must be the new one. */
const runInOrder = inOrder();

let request: Promise<string | undefined> | undefined;

/** The user may be asked meanwhile, so there is one request at a time. Without a network, or its maker's service, it fails. */
function requestToken() {
  const own = (request ??= runInOrder(() => push.requestToken(i18n.t('Messages'))).catch(() => undefined));
  void own.then((token) => {
    if (!token && request === own) request = undefined;
  });
  return own;
}

async function register(server: string, client: ChatClient, token: string | undefined) {
  await client.registerPushToken(token);
  if (token) await PreferenceStore.setStringAsync(keyOf(server), token);
}

/** With the token that their servers know. */
const registered = new WeakMap<ServerContext, string>();

/** Has the server send its notifications to this device. Where that fails, the next connection tries again. */
export async function registerDevice(context: ServerContext) {
  if (isFDroidBuild) return;
  const token = await requestToken();
  if (token && registered.get(context) === token) return;
  await register(context.server, context.client, token);
  if (token) registered.set(context, token);
}

/** No server reaches this device any more, until it is told the next token. */
export async function unregisterDevice() {
  if (isFDroidBuild) return;
  request = undefined;
  await runInOrder(push.stop);
}

/** The system may change the token at any time: notifications for the former one are lost. To be called once. */
export function followToken() {
  if (isFDroidBuild) return;
  push.onToken(async (token) => {
    // Nobody has asked for one yet, or nobody is to be reached any more.
    const own = request;
    if (!own || (await own) === token || request !== own) return;
    request = Promise.resolve(token);
    renewRegistrations().catch(logError);
  });
}

/** Tells the device's token to all servers with a login that know only a former one. Most of them are not open. */
export async function renewRegistrations() {
  if (isFDroidBuild) return;
  const servers = await DatabaseManager.servers.get('servers').query().fetchIds();
  for (const server of servers) {
    const { id, token: session } = (await readStoredUser(server)) ?? {};
    if (!id || !session) continue;
    const token = await requestToken();
    if (!token) return;
    if ((await readRegistration(server)) === token) continue;
    const client = createStoredClient(await readNewServer(server), { id, token: session });
    await register(server, client, token).catch(logError);
  }
}
