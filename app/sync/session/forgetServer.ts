import { DatabaseManager, findRecord, LoggedInUserRecord, saveBatch, ServerRecord } from '@/database';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import {
  BASIC_AUTH_KEY,
  CERTIFICATE_KEY,
  CURRENT_SERVER,
  E2E_DRAFT_ROOM_KEYS,
  E2E_PRIVATE_KEY,
  E2E_PUBLIC_KEY,
  E2E_RANDOM_PASSWORD_KEY,
  TEAMS_MIGRATION_KEY,
} from '@/lib/storageKeys';
import { clientCertificate } from '@/platform/clientCertificate';

import { getContext, setContext } from '../context';
import { emptyDatabase } from './emptyDatabase';
import { getDeviceToken } from './registeredDevice';
import { readUserId, removeStoredKeys } from './storedSession';

/** How long a server that doesn't answer may hold the user up. */
const SERVER_LIMIT = 5000;

/** Ends the session on the server, as far as it can be reached, and leaves nothing of it on the device. */
export async function forgetServer(server: string) {
  const context = getContext();
  if (context?.server === server) {
    setContext(undefined);
    const { client } = context;
    const ended = client
      .removePushToken(getDeviceToken())
      .catch(logError)
      .then(() => client.logout())
      .catch(logError);
    await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, SERVER_LIMIT))]);
    client.disconnect();
  }

  const userId = await readUserId(server);
  const remove = (key: string) => PreferenceStore.removeItem(key);
  // No step may keep the others from running.
  const steps = [
    () => removeStoredKeys(server, userId),
    () => remove(`${BASIC_AUTH_KEY}-${server}`),
    () => remove(`${server}-${E2E_PUBLIC_KEY}`),
    () => remove(`${server}-${E2E_PRIVATE_KEY}`),
    () => remove(`${server}-${E2E_RANDOM_PASSWORD_KEY}`),
    () => remove(`${server}-${E2E_DRAFT_ROOM_KEYS}`),
    () => remove(`${CERTIFICATE_KEY}-${server}`),
    () => remove(server + TEAMS_MIGRATION_KEY),
    () => clientCertificate.setCertificate(null, server),
    () => remove(CURRENT_SERVER),
    () => removeRecords(server, userId),
    () => emptyDatabase(server),
  ];
  const results = await Promise.allSettled(steps.map((step) => step()));
  for (const result of results) if (result.status === 'rejected') logError(result.reason);
}

async function removeRecords(server: string, userId: string | null) {
  const { servers } = DatabaseManager;
  const records = await Promise.all([
    findRecord(servers.get<ServerRecord>('servers'), server),
    userId ? findRecord(servers.get<LoggedInUserRecord>('users'), userId) : null,
  ]);
  await saveBatch(servers, () => records.map((record) => record && record.prepareDestroyPermanently()));
}
