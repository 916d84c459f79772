import { call, delay, put, select } from 'typed-redux-saga';

import { operatorServer } from '@/client/operatorServer';
import { AppEventEmitter } from '@/lib/appEvents';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CURRENT_SERVER } from '@/lib/storageKeys';
import { NavigationService } from '@/navigation/NavigationService';
import { appStart, ROOT_LOADING, ROOT_NEW_SERVER } from '@/store/actions/app';
import { serverInitAdd } from '@/store/actions/server';
import type { RootState } from '@/store/rootReducer';

import { openApp } from './openApp';
import { findServerWithUser } from './storedSession';

/** For screens to come and go. */
const MOUNTING = 50;

/** Where the user goes who doesn't want the server on offer. */
async function findWayBack() {
  const current = await PreferenceStore.getStringAsync(CURRENT_SERVER);
  return current ?? (await findServerWithUser()) ?? operatorServer();
}

/** Has the new-server screen connect, from which the user can still go back to the server of before. */
export function* offerServer(server: string) {
  const { app, server: present } = yield* select((state: RootState) => state);
  yield* put(serverInitAdd(present.previousServer ?? (yield* call(findWayBack))));
  if (app.root) {
    // The screens of a logged-out user may be in the way.
    yield* put(appStart({ root: ROOT_LOADING }));
    while (!NavigationService.isMounted('AuthLoading')) yield* delay(MOUNTING);
  }
  yield* openApp(ROOT_NEW_SERVER);
  while (!AppEventEmitter.all.get('NewServer')?.length) yield* delay(MOUNTING);
  AppEventEmitter.emit('NewServer', { server });
}
