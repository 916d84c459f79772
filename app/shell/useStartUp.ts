import { useEffect } from 'react';

import { recallOperatorServer } from '@/client/operatorServer';
import { logError } from '@/lib/log';
import { links } from '@/platform/links';
import { system } from '@/platform/system';
import { store } from '@/store';
import { appInit, appInitLocalSettings } from '@/store/actions/app';
import { deepLinkingOpen } from '@/store/actions/deepLinking';
import { parseDeepLink } from '@/sync/links/parseDeepLink';
import { initializePushNotifications, onNotification } from '@/sync/links/pushNotifications';
import { finishLogout } from '@/sync/session/forgetServer';

import { applyReportingChoice } from './applyReportingChoice';

/** Answers whether the link leads into the app. */
function follow(url: string | null): boolean {
  const params = parseDeepLink(url);
  if (params) store.dispatch(deepLinkingOpen(params));
  return !!params;
}

let prepared: Promise<unknown> | undefined;

/**
 * Begins with what the user opened the app by, a notification or a link, or else where they left off. A phone's system may draw
 * the app anew while it runs: then only such a link or notification is followed, and all else goes on.
 */
async function open() {
  const isFirst = !prepared;
  prepared ??= Promise.all([recallOperatorServer(), finishLogout().catch(logError)]);
  // For as long as the app runs: a link may come while there are no screens.
  if (isFirst) links.onLink(follow);
  // iOS lays the launch picture over each new window.
  else system.hideSplash();
  await prepared;
  const notification = await initializePushNotifications().catch(logError);
  if (onNotification(notification ?? undefined)) return;
  if (!follow(await links.getLaunchLink().catch(() => null)) && isFirst) store.dispatch(appInit());
}

/** Starts the app's work, once the stored theme is known, so that the first screen has its final colours. */
export function useStartUp(themeRestored: boolean) {
  useEffect(() => {
    applyReportingChoice();
    store.dispatch(appInitLocalSettings());
  }, []);

  useEffect(() => {
    if (themeRestored) void open();
  }, [themeRestored]);
}
