import type { NewServer } from '@/client/serverCheck';
import { DatabaseManager, findRecord, LoggedInUserRecord, prepareSave, saveBatch } from '@/database';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { BASIC_AUTH_KEY, CERTIFICATE_KEY, TOKEN_KEY } from '@/lib/storageKeys';
import { clientCertificate } from '@/platform/clientCertificate';
import type { User, UserStatus } from '@/store/types';

// The user of a server is found in two steps: the server's key gives the user's id, and that gives the token.
const keyOf = (serverOrUserId: string) => `${TOKEN_KEY}-${serverOrUserId}`;

export const readUserId = (server: string) => PreferenceStore.getStringAsync(keyOf(server));

export const findServerRecord = (server: string) =>
  findRecord(DatabaseManager.servers.get('servers'), server);

/** The server with the credentials that were typed with its own address. */
export async function readNewServer(server: string): Promise<NewServer> {
  const certificate = await PreferenceStore.getStringAsync(`${CERTIFICATE_KEY}-${server}`);
  await clientCertificate.setCertificate(certificate, server).catch(logError);
  return { server, basicAuth: await PreferenceStore.getStringAsync(`${BASIC_AUTH_KEY}-${server}`) };
}

const users = () => DatabaseManager.servers.get('users');

const findLoggedInUser = (id: string) => findRecord(users(), id);

/** The user who logged in on a server the last time, with the token to go on. */
export async function readStoredUser(server: string): Promise<Partial<User> | undefined> {
  const id = await readUserId(server);
  const token = id && (await PreferenceStore.getStringAsync(keyOf(id)));
  if (!id || !token) return undefined;
  const record = await findLoggedInUser(id).catch(logError);
  if (!record) return { id, token };
  return {
    id,
    token,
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

export async function storeSession(server: string, user: User) {
  const { id, token, ...fields } = user;
  const record = await findLoggedInUser(id);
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
  await saveBatch(DatabaseManager.servers, () => [prepareSave(users(), id, record, fill)]);
  // The token first: a server that names a user without one could not be resumed.
  await PreferenceStore.setStringAsync(keyOf(id), token);
  await PreferenceStore.setStringAsync(keyOf(server), id);
}

export async function storeLanguage(userId: string, language: string) {
  const record = await findLoggedInUser(userId);
  await saveBatch(DatabaseManager.servers, () => [
    record?.prepareUpdate((row) => void (row.language = language)),
  ]);
}

export async function removeStoredKeys(server: string, userId: string | null) {
  const keys = userId ? [keyOf(server), keyOf(userId)] : [keyOf(server)];
  await Promise.all(keys.map((key) => PreferenceStore.removeItem(key)));
}

/** The first known server on which somebody is still logged in. */
export async function findServerWithUser(): Promise<string | undefined> {
  const servers = await DatabaseManager.servers.get('servers').query().fetch();
  for (const { id } of servers) if (await readUserId(id)) return id;
  return undefined;
}
