/*
 * Once the theme hook reports that stored state is restored, an effect receives the handed items
 * and opens the first server side by side. The navigator is drawn when both are done, so it finds
 * the root already set in the store. Receiving nothing, or failing to receive, closes the window.
 * The module's latest variable is shared by all windows and settles which of them may close the
 * server session.
 */
import { useEffect, useState } from 'react';

import i18n, { languageSettled } from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { shareBridge } from '@/platform/shareBridge';
import type { GivenItems, SharedItems } from '@/platform/shareBridge.types';
import { system } from '@/platform/system';
import { AppFrame } from '@/shell/AppFrame';
import { applyReportingChoice } from '@/shell/applyReportingChoice';
import { useAppTheme } from '@/shell/useAppTheme';
import { appStateWatcher } from '@/shell/watchers/appStateWatcher';
import { store, watch } from '@/store';
import { appStart, ROOT_INSIDE, ROOT_OUTSIDE } from '@/store/actions/app';

import { onDataLost } from '@/sync/session/personalData';

import { SharedItemsProvider } from './SharedItems';
import { ShareNavigator } from './ShareNavigator';
import { closeShareExtension, findFirstServer, shareExtensionInit } from './shareSession';

// The lock counts here too when the user comes back.
watch(appStateWatcher);
onDataLost(() => {
  shareBridge.forget().catch(logError).finally(shareBridge.close);
});

/** What the latest window was opened with. It may come before the last one is gone, which must not take its server away. */
let latest: GivenItems | undefined;

/**
 * A failure here ends in ROOT_OUTSIDE instead of a rejection, so it does not make begin close the
 * window.
 */
async function openFirstServer() {
  try {
    const server = await findFirstServer();
    if (server) await shareExtensionInit(server);
    await languageSettled();
    store.dispatch(appStart({ root: server ? ROOT_INSIDE : ROOT_OUTSIDE }));
  } catch (error) {
    logError(error);
    store.dispatch(appStart({ root: ROOT_OUTSIDE }));
  }
}

/** The window that other apps open to hand something over. It runs beside the app, on the same databases. */
export function ShareExtensionRoot(given: GivenItems) {
  const { restored, context } = useAppTheme();
  // Keeps the first props object. A fresh one on each render would restart the effect, and the
  // comparison with latest needs a stable identity.
  const [start] = useState(given);
  const [items, setItems] = useState<SharedItems>();

  useEffect(() => {
    if (!restored) return;
    let isOpen = true;
    latest = start;
    void applyReportingChoice();
    const begin = async () => {
      const [received] = await Promise.all([shareBridge.receive(start), openFirstServer()]);
      // The window may have gone while both were awaited; its items must not be set any more.
      if (!isOpen) return;
      if (!received) return shareBridge.close();
      setItems(received);
      system.hideSplash();
      const { unreadable } = received;
      if (unreadable.length) showErrorAlert(unreadable.join('\n'), i18n.t('Files_unreadable'));
    };
    begin().catch((error) => {
      logError(error);
      shareBridge.close();
    });
    return () => {
      isOpen = false;
      // If window B opens before A is unmounted, latest is B's object, so A's cleanup leaves the
      // session alone and ends just its bridge part.
      if (latest === start) closeShareExtension();
      shareBridge.end();
    };
  }, [restored, start]);

  return (
    <AppFrame theme={context}>
      {items ? (
        <SharedItemsProvider items={items}>
          <ShareNavigator />
        </SharedItemsProvider>
      ) : null}
    </AppFrame>
  );
}
