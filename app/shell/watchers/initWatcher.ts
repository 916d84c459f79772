import { call, put, select, takeLatest } from 'typed-redux-saga';

import { operatorServer } from '@/client/operatorServer';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CURRENT_SERVER } from '@/lib/storageKeys';
import { system } from '@/platform/system';
import { getAllowAnalyticsEvents, getAllowCrashReport, getSortPreferences } from '@/shell/localSettings';
import { appReady, appStart, ROOT_OUTSIDE } from '@/store/actions/app';
import { setAllPreferences, toggleAnalyticsEvents, toggleCrashReport } from '@/store/actions/preferences';
import { selectServerRequest } from '@/store/actions/server';
import { APP } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import { openApp } from '@/sync/session/openApp';
import { findServerRecord, findServerWithUser, readUserId } from '@/sync/session/storedSession';

function* initLocalSettings() {
  try {
    yield* put(setAllPreferences(yield* call(getSortPreferences)));
    yield* put(toggleCrashReport(yield* call(getAllowCrashReport)));
    yield* put(toggleAnalyticsEvents(yield* call(getAllowAnalyticsEvents)));
  } catch (error) {
    logError(error);
  }
}

/** The server of a stored session with which the app begins: the operator's, wherever the user was last. */
async function findServerToResume(): Promise<string | undefined> {
  const current = await PreferenceStore.getStringAsync(CURRENT_SERVER);
  if (!current) return undefined;
  if (await readUserId(operatorServer())) return operatorServer();
  return (await readUserId(current)) ? undefined : findServerWithUser();
}

function* restore() {
  try {
    const server = yield* call(findServerToResume);
    if (server) {
      const record = yield* call(findServerRecord, server);
      yield* put(selectServerRequest(server, record?.version));
    } else {
      yield* openApp(ROOT_OUTSIDE);
      // The first server is stored before anybody can log in: its database opens while the user reads the terms.
      findServerRecord(operatorServer()).catch(logError);
    }
  } catch (error) {
    logError(error);
    yield* put(appStart({ root: ROOT_OUTSIDE }));
  }
  yield* put(appReady());
}

/**
 * The first root ends the launch, whoever set it: a start from a link or a push never passes the restore,
 * and the app must count as ready all the same.
 */
function* handleStart() {
  system.hideSplash();
  const ready = yield* select((state: RootState) => state.app.ready);
  if (!ready) yield* put(appReady());
}

export function* initWatcher() {
  yield* takeLatest(APP.INIT, restore);
  yield* takeLatest(APP.START, handleStart);
  yield* takeLatest(APP.INIT_LOCAL_SETTINGS, initLocalSettings);
}
