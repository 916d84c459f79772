import type { NewServer } from '@/client/serverCheck';
import { DatabaseManager, findRecord, LoggedInUserRecord, prepareSave, saveBatch } from '@/database';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { BASIC_AUTH_KEY, CERTIFICATE_KEY, LEAVING_KEY, LOGIN_KEY } from '@/lib/storageKeys';
import { clientCertificate } from '@/platform/clientCertificate';
import { secretStore } from '@/platform/secretStore';
import type { User, UserStatus } from '@/store/types';

import { moveFormerLogins } from './moveFormerLogins';

// Who is logged in is filed under the server's address alone. An id is of no use for that: each server names its own.

const keyOf = (server: string) => `${LOGIN_KEY}-${server}`;

async function readLogin(server: string) {
  await moveFormerLogins().catch(logError);
  return PreferenceStore.getMapAsync<Pick<User, 'id' | 'token'>>(keyOf(server));
}

export const readUserId = async (server: string) => (await readLogin(server))?.id ?? null;

/** For what hangs on nobody being logged in: a login that can't be read rejects, and passes for no missing one. */
export async function hasLogin(server: string): Promise<boolean> {
  await moveFormerLogins();
  return Boolean(await secretStore.get(keyOf(server)));
}

export const findServerRecord = (server: string) =>
  findRecord(DatabaseManager.servers.get('servers'), server);

/** The server with the credentials that were typed with its own address. */
export async function readNewServer(server: string): Promise<NewServer> {
  const certificate = await PreferenceStore.getStringAsync(`${CERTIFICATE_KEY}-${server}`);
  await clientCertificate.setCertificate(certificate, server).catch(logError);
  return { server, basicAuth: await PreferenceStore.getStringAsync(`${BASIC_AUTH_KEY}-${server}`) };
}

const users = () => DatabaseManager.servers.get('users');

export const findLoggedInUser = (server: string) => findRecord(users(), server);

/** The user who logged in on a server the last time, with the token to go on. */
export async function readStoredUser(server: string): Promise<Partial<User> | undefined> {
  const login = await readLogin(server);
  if (!login) return undefined;
  const record = await findLoggedInUser(server).catch(logError);
  if (!record) return login;
  return {
    ...login,
    username: record.username ?? undefined,
    name: record.name ?? undefined,
    language: record.language ?? undefined,
    status: (record.status as UserStatus | null) ?? undefined,
    statusText: record.statusText ?? undefined,
    roles: record.roles,
    avatarETag: record.avatarETag ?? undefined,
    isFromWebView: record.isFromWebView ?? undefined,
    showMessageInMainThread: record.showMessageInMainThread ?? undefined,
  };
}

/**
 * Ends the note of a logout whose page was closed in the midst: the next start would take a newer login for the one that was to
 * go. A resumed one says nothing about that.
 */
async function outlastLogout(server: string, token: User['token']) {
  if ((await PreferenceStore.getStringAsync(LEAVING_KEY)) !== server) return;
  if ((await readLogin(server))?.token !== token) await PreferenceStore.removeItem(LEAVING_KEY);
}

export async function storeSession(server: string, user: User) {
  const { id, token, ...fields } = user;
  const record = await findLoggedInUser(server);
  const fill = (row: LoggedInUserRecord) => {
    row.username = fields.username ?? null;
    row.name = fields.name ?? null;
    row.language = fields.language ?? null;
    row.status = fields.status ?? null;
    row.statusText = fields.statusText ?? null;
    row.roles = fields.roles;
    row.isFromWebView = fields.isFromWebView ?? null;
    row.showMessageInMainThread = fields.showMessageInMainThread ?? null;
    row.avatarETag = fields.avatarETag ?? null;
  };
  await saveBatch(DatabaseManager.servers, () => [prepareSave(users(), server, record, fill)]);
  await outlastLogout(server, token);
  await PreferenceStore.setMapAsync(keyOf(server), { id, token });
}

export async function storeLanguage(server: string, language: string) {
  const record = await findLoggedInUser(server);
  await saveBatch(DatabaseManager.servers, () => [
    record?.prepareUpdate((row) => void (row.language = language)),
  ]);
}

/** Nobody is logged in there any more, and nothing tells who was. */
export async function removeLogin(server: string) {
  await PreferenceStore.removeItem(keyOf(server));
  const user = await findLoggedInUser(server);
  await saveBatch(DatabaseManager.servers, () => [user?.prepareDestroyPermanently()]);
}

/** The first known server on which somebody is still logged in. */
export async function findServerWithUser(): Promise<string | undefined> {
  const servers = await DatabaseManager.servers.get('servers').query().fetch();
  for (const { id } of servers) if (await readUserId(id)) return id;
  return undefined;
}
