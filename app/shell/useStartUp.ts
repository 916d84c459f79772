import { useEffect } from 'react';

import { applyReportingChoice } from './applyReportingChoice';
import { store } from '@/store';
import { appInit, appInitLocalSettings } from '@/store/actions/app';

/** Starts the app's work, once the stored theme is known, so that the first screen has its final colours. */
export function useStartUp(themeRestored: boolean) {
  useEffect(() => {
    applyReportingChoice();
    store.dispatch(appInitLocalSettings());
  }, []);

  useEffect(() => {
    if (themeRestored) store.dispatch(appInit());
  }, [themeRestored]);
}
