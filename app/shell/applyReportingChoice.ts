import { analytics, loggerConfig, logError } from '@/lib/log';
import { isFDroidBuild } from '@/platform/buildSettings';

import { getAllowAnalyticsEvents, getAllowCrashReport } from './localSettings';

/** Holds back from the start what the user refused; refusing crash reports refuses analytics too. */
export async function applyReportingChoice() {
  if (isFDroidBuild) return;
  try {
    const [crashReports, events] = await Promise.all([getAllowCrashReport(), getAllowAnalyticsEvents()]);
    if (!crashReports) {
      loggerConfig.autoNotify = false;
      loggerConfig.registerBeforeSendCallback(() => false);
    }
    analytics().setAnalyticsCollectionEnabled(crashReports && events);
  } catch (error) {
    logError(error);
  }
}
