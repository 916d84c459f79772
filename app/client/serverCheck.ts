import coerce from 'semver/functions/coerce';

import i18n from '@/i18n';
import { Cancelled, isCancelled } from '@/lib/cancelled';
import { errorText } from '@/lib/errorText';
import { isSameServer, plainAddress } from '@/lib/nameServer';
import { compareServerVersion, methods } from '@/lib/serverVersion';
import { list, record, text } from '@/lib/shapes';
import { device } from '@/platform/device';
import { Failure, networkFailure } from '@/platform/failure';
import { network } from '@/platform/network';
import { isBusy } from '@/platform/refusal';
import { needsEncryption } from '@/platform/secureContext';
import type { LoginServices } from '@/store/types';
import { basicAuthHeader } from './credentials';
import { LEFT, socketAddress, TIMINGS } from './ddp/connection';
import { hasMemberServices } from './operations/membership';
import { operatorServer } from './operatorServer';

const OLDEST_VERSION = '0.70.0';

/** A server that the user has not entered yet. It gets no credentials but those typed with its own address. */
export type NewServer = { server: string; basicAuth?: string | null; signal?: AbortSignal };

const headersFor = ({ basicAuth }: NewServer) => ({ ...network.headers, ...basicAuthHeader(basicAuth) });

/** With the address that answered, in case the server's own leads on. */
async function fetchPublic<Reply>(
  newServer: NewServer,
  path: string,
): Promise<{ reply: Reply; from: string }> {
  const { server, basicAuth, signal } = newServer;
  const controller = new AbortController();
  const abort = () => controller.abort();
  const timer = setTimeout(abort, TIMINGS.limit);
  signal?.addEventListener('abort', abort);
  try {
    const response = await fetch(server + path, {
      headers: headersFor(newServer),
      signal: controller.signal,
      // Credentials must not go along to wherever a redirect leads.
      redirect: basicAuth ? 'error' : 'follow',
      // Browsers remember a lasting redirect, and would go on to where the server once was.
      cache: 'reload',
    });
    const text = await response.text();
    // Whatever it says for now, it may be a chat server.
    if (isBusy(response.status)) throw new Failure('Server_busy', String(response.status));
    return { reply: JSON.parse(text), from: response.url };
  } catch (error) {
    if (signal?.aborted) throw new Cancelled();
    if (error instanceof SyntaxError || error instanceof Failure) throw error;
    if (controller.signal.aborted) throw new Failure('Server_busy', `No answer within ${TIMINGS.limit} ms`);
    throw needsEncryption(server) ? new Failure('Insecure_server', String(error)) : networkFailure(error);
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
  }
}

/** Reads what a server tells everyone, as JSON; `path` begins with "/". */
export const askNewServer = async <Reply>(newServer: NewServer, path: string): Promise<Reply> =>
  (await fetchPublic<Reply>(newServer, path)).reply;

type ServerInfo = { success: true; version?: string; [field: string]: unknown };
type Unfit = { success: false; message: string };

const failure = (key: 'Not_ZN_Server' | 'Websocket_disabled'): Unfit => ({
  success: false,
  message: i18n.t(key, { contact: i18n.t('Contact_your_server_admin') }),
});

const INFO = '/api/info';

/**
 * Where the server is that an address leads on to, as example.com does to www.example.com: no login follows it there, nor
 * may one leave the encryption.
 */
function findGoal({ server }: NewServer, from: string): string | undefined {
  if (!from.endsWith(INFO)) return undefined;
  const goal = from.slice(0, -INFO.length);
  if (isSameServer(goal, server)) return undefined;
  if (plainAddress(server).startsWith('https:') && !goal.startsWith('https:')) return undefined;
  return hasMemberServices({ server: goal }) ? operatorServer() : goal;
}

/** Whether there is a chat server that this app can talk to, and where it really is. */
export async function getServerInfo(newServer: NewServer): Promise<(ServerInfo & { goal?: string }) | Unfit> {
  let info: ServerInfo | null;
  let goal: string | undefined;
  try {
    const { reply, from } = await fetchPublic<ServerInfo | null>(newServer, INFO);
    info = reply;
    goal = findGoal(newServer, from);
  } catch (error) {
    if (isCancelled(error)) throw error;
    // The page of some other site; at the app's own server, of a network that wants a login first.
    if (error instanceof SyntaxError) {
      if (!hasMemberServices(newServer)) return failure('Not_ZN_Server');
      return { success: false, message: i18n.t('Network_failed') };
    }
    return { success: false, message: errorText(error) ?? '' };
  }
  if (info?.success !== true) return failure('Not_ZN_Server');
  const { version } = info;
  if (version && !coerce(version)) return failure('Not_ZN_Server');
  if (compareServerVersion(version, OLDEST_VERSION, methods.lowerThan)) {
    const values = { currentVersion: version, minVersion: OLDEST_VERSION };
    return { success: false, message: i18n.t('Invalid_server_version', values) };
  }
  return { ...info, goal };
}

/** Whether the server takes sockets. Only a plain refusal counts against it: all else may pass. */
export async function getWebsocketInfo(newServer: NewServer): Promise<{ success: true } | Unfit> {
  const reason = await new Promise<string>((resolve) => {
    const socket = network.openSocket(socketAddress(newServer.server), headersFor(newServer));
    const finish = (message = '') => {
      clearTimeout(limit);
      socket.onopen = socket.onclose = null;
      socket.close(LEFT);
      resolve(message);
    };
    const limit = setTimeout(finish, TIMINGS.limit);
    socket.onopen = () => finish();
    // Some systems throw an error that nobody hears. Phones tell its reason only as the socket closes, browsers never.
    socket.onerror = () => {};
    socket.onclose = (event) => finish(event.reason);
  }).catch(() => '');
  // Reasons of a broken line name ports.
  return /\b400\b/.test(reason) ? failure('Websocket_disabled') : { success: true };
}

type OfferedService = {
  name?: string;
  service?: string;
  buttonLabelText?: string;
  custom?: boolean;
  showButton?: boolean;
};

const readServices = list(record<OfferedService>({ name: text, service: text, buttonLabelText: text }));

const OAUTH_SERVICES = [
  'facebook',
  'github',
  'gitlab',
  'google',
  'linkedin',
  'meteor-developer',
  'twitter',
  'wordpress',
];

function findAuthType({ name, custom, showButton = true, service = '' }: OfferedService): string | undefined {
  if (custom && showButton) return 'oauth_custom';
  if (service === 'saml' || service === 'cas') return service;
  const known = name || service;
  if (known === 'apple' && device.isIOS) return 'apple';
  return OAUTH_SERVICES.includes(known) ? 'oauth' : undefined;
}

/** The other services that a server lets people log in with. A server that doesn't tell has none. */
export async function getLoginServices(newServer: NewServer): Promise<LoginServices> {
  const offered: LoginServices = {};
  try {
    const { services } = await askNewServer<{ services: unknown }>(newServer, '/api/v1/settings.oauth');
    for (const service of readServices(services) ?? []) {
      const name = service.name || service.buttonLabelText || service.service;
      const authType = findAuthType(service);
      if (name && authType) offered[name] = { ...service, name, authType };
    }
  } catch (error) {
    if (isCancelled(error)) throw error;
  }
  return offered;
}
