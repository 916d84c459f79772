import { useEffect } from 'react';

import { recallOperatorServer } from '@/client/operatorServer';
import { logError } from '@/lib/log';
import { links } from '@/platform/links';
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

/** Begins with what the user opened the app by, a notification or a link, or else where they left off. */
async function open() {
  await Promise.all([recallOperatorServer(), finishLogout().catch(logError)]);
  const notification = await initializePushNotifications().catch(logError);
  if (onNotification(notification ?? undefined)) return;
  if (!follow(await links.getLaunchLink().catch(() => null))) store.dispatch(appInit());
}

/** Starts the app's work, once the stored theme is known, so that the first screen has its final colours. */
export function useStartUp(themeRestored: boolean) {
  useEffect(() => {
    applyReportingChoice();
    store.dispatch(appInitLocalSettings());
  }, []);

  useEffect(() => {
    if (!themeRestored) return;
    void open();
    const subscription = links.onLink(follow);
    return () => subscription.remove();
  }, [themeRestored]);
}
