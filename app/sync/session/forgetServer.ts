import { DatabaseManager, saveBatch, type UploadRecord } from '@/database';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { BASIC_AUTH_KEY, CERTIFICATE_KEY, CURRENT_SERVER } from '@/lib/storageKeys';
import { clientCertificate } from '@/platform/clientCertificate';

import { getContext, type ServerContext, setContext } from '../context';
import { cancelUpload } from '../uploads';
import { removeData, removePerson } from './personalData';
import { getDeviceToken } from './registeredDevice';
import { findServerRecord, readUserId } from './storedSession';

/** How long a server that doesn't answer may hold the user up. */
const SERVER_LIMIT = 5000;

/** Calls off what is on its way, and ends the session as far as the server can be reached. */
async function endSession(context: ServerContext) {
  const { client, database } = context;
  const uploads = await database.get<UploadRecord>('uploads').query().fetch().catch(logError);
  await Promise.all((uploads ?? []).map((upload) => cancelUpload(context, upload)));
  const ended = client
    .removePushToken(getDeviceToken())
    .catch(logError)
    .then(() => client.logout())
    .catch(logError);
  await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, SERVER_LIMIT))]);
  client.abort();
  client.disconnect();
}

/** Ends the session on the server, and leaves nothing of it on the device. */
export async function forgetServer(server: string) {
  const context = getContext();
  if (context?.server === server) {
    setContext(undefined);
    await endSession(context);
  }

  const userId = await readUserId(server);
  const remove = (key: string) => PreferenceStore.removeItem(key);
  // No step may keep the others from running.
  const run = async (...steps: (() => Promise<unknown>)[]) => {
    const results = await Promise.allSettled(steps.map((step) => step()));
    for (const result of results) if (result.status === 'rejected') logError(result.reason);
  };
  await run(
    () => removePerson(server, userId),
    () => remove(`${BASIC_AUTH_KEY}-${server}`),
    () => remove(`${CERTIFICATE_KEY}-${server}`),
    () => clientCertificate.setCertificate(null, server),
    () => remove(CURRENT_SERVER),
  );
  // Other pages begin anew when the chats go, and must not find the session then.
  await run(
    () => removeServerRecord(server),
    () => removeData(server),
  );
}

async function removeServerRecord(server: string) {
  const record = await findServerRecord(server);
  await saveBatch(DatabaseManager.servers, () => [record?.prepareDestroyPermanently()]);
}
