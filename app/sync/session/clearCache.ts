import { DatabaseManager, getDatabase, saveBatch } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { mediaCache } from '@/platform/mediaCache';
import { store } from '@/store';
import { appStart, ROOT_LOADING } from '@/store/actions/app';
import { selectServerRequest } from '@/store/actions/server';

import { emptyCache } from './emptyDatabase';
import { leaveServer } from './openServer';
import { openDataFor } from './personalData';
import { findServerRecord, readUserId } from './storedSession';

/** Empties the database of a server, save for what was typed, and what was looked at. Nobody may be at work on it. */
export async function clearCache(server: string) {
  // On a full disk this makes room for the rest.
  await mediaCache.clear().catch(logError);
  // There may have been none to note whose the chats are. Without that, what was typed would pass for another's.
  const userId = await readUserId(server);
  if (userId && !getDatabase(server).person) await openDataFor(server, userId);
  const record = await findServerRecord(server);
  // First, and not without it: with the old time an emptied database would only be filled with what changed since.
  await saveBatch(DatabaseManager.servers, () => [
    record?.prepareUpdate((row) => void (row.roomsUpdatedAt = null)),
  ]);
  await emptyCache(server);
}

/**
 * Removes what the device keeps of the current server, save for the session and what was not sent, and loads it anew.
 * Meanwhile a notice stands in the place of all screens.
 */
export async function clearLocalData(): Promise<void> {
  const { server, version } = store.getState().server;
  store.dispatch(appStart({ root: ROOT_LOADING, text: i18n.t('Clear_cache_loading') }));
  leaveServer();
  try {
    await clearCache(server);
  } catch (error) {
    logError(error);
    const action = i18n.t('Clear_cache');
    showErrorAlert(i18n.t('There_was_an_error_while_action', { action }), i18n.t('Oops'));
  }
  // The user may have opened another one meanwhile.
  if (store.getState().server.server === server) store.dispatch(selectServerRequest(server, version));
}
