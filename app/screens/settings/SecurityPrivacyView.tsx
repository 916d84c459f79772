/*
 * Shows rows that lead to the screen lock and, where the server has encryption switched on, to the
 * encryption settings. Outside F-Droid builds it adds two switches, for analytics and for crash
 * reports. Both switches take their position from the `crashReport` state. Flipping one logs an
 * event, writes the choice to the key-value store, dispatches it so that the switch moves, and
 * last tells the reporting library itself.
 */
import i18n from '@/i18n';
import { analytics, events, findEvent, logError, logEvent, loggerConfig } from '@/lib/log';
import { ANALYTICS_EVENTS_KEY, CRASH_REPORT_KEY } from '@/lib/storageKeys';
import type { ScreenProps } from '@/navigation/types';
import { isFDroidBuild } from '@/platform/buildSettings';
import { keyValueStore } from '@/platform/keyValueStore';
import { type Row, RowSections } from '@/screens/shared/RowSections';
import { useAppDispatch, useAppSelector } from '@/store';
import { toggleAnalyticsEvents, toggleCrashReport } from '@/store/actions/preferences';
import * as List from '@/ui/List';
import { Switch } from '@/ui/Switch';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/**
 * The choice is kept as JSON text, so `true` becomes the string "true" and whoever reads it must
 * parse it. Nobody waits for the write: if it fails, the error is logged and the switch still
 * moves.
 */
const store = (key: string, isAllowed: boolean) => {
  keyValueStore.setItem(key, JSON.stringify(isAllowed)).catch(logError);
};

function allowCrashReports(isAllowed: boolean) {
  loggerConfig.autoNotify = isAllowed;
  // Refusing registers a callback that answers false to whatever is about to be sent. Allowing has
  // to clear it again, or the earlier refusal would stay registered.
  if (isAllowed) loggerConfig.clearBeforeSendCallbacks();
  else loggerConfig.registerBeforeSendCallback(() => false);
}

/** The ways to the encryption's and the lock's settings, and what the app may report about itself. */
export function SecurityPrivacyView({ navigation }: ScreenProps<'SecurityPrivacyView'>) {
  const dispatch = useAppDispatch();
  const hasEncryption = useAppSelector((state) => state.settings.E2E_Enable === true);
  const { allowCrashReport, allowAnalyticsEvents } = useAppSelector((state) => state.crashReport);

  const leadTo = (route: 'E2EEncryptionSecurityView' | 'ScreenLockConfigView'): Partial<Row> => ({
    showActionIndicator: true,
    onPress: () => {
      // The event's name is built from the route: `ScreenLockConfigView` gives
      // `SP_GO_SCREENLOCKCONFIG`. Renaming a route therefore changes which event is looked up.
      logEvent(findEvent(`SP_GO_${route.replace('View', '').toUpperCase()}`));
      navigation.navigate(route);
    },
  });
  const withSwitch = (title: 'Log_analytics_events' | 'Send_crash_report', value: boolean) => ({
    title,
    // The two handlers are constants declared further down. They may be used here because the
    // function runs only when the row draws its control, after they have been set.
    control: () => (
      <Switch
        value={value}
        onValueChange={title === 'Send_crash_report' ? changeCrashReport : changeAnalytics}
        accessibilityLabel={i18n.t(title)}
      />
    ),
  });

  const changeCrashReport = (isAllowed: boolean) => {
    logEvent(events.SP_TOGGLE_CRASH_REPORT);
    store(CRASH_REPORT_KEY, isAllowed);
    dispatch(toggleCrashReport(isAllowed));
    allowCrashReports(isAllowed);
  };
  const changeAnalytics = (isAllowed: boolean) => {
    logEvent(events.SP_TOGGLE_ANALYTICS_EVENTS);
    store(ANALYTICS_EVENTS_KEY, isAllowed);
    dispatch(toggleAnalyticsEvents(isAllowed));
    analytics().setAnalyticsCollectionEnabled(isAllowed);
  };

  const encryption: Row = {
    title: 'E2E_Encryption',
    testID: 'security-privacy-view-e2e-encryption',
    ...leadTo('E2EEncryptionSecurityView'),
  };
  const lock: Row = {
    title: 'Screen_lock',
    testID: 'security-privacy-view-screen-lock',
    ...leadTo('ScreenLockConfigView'),
  };
  const reports: Row[] = [
    {
      testID: 'security-privacy-view-analytics-events',
      ...withSwitch('Log_analytics_events', allowAnalyticsEvents),
    },
    { testID: 'security-privacy-view-crash-report', ...withSwitch('Send_crash_report', allowCrashReport) },
  ];

  return (
    <ThemedSafeAreaView testID="security-privacy-view">
      <ThemedStatusBar />
      <List.Container testID="security-privacy-view-list">
        <RowSections sections={[hasEncryption ? [encryption, lock] : [lock]]} />
        {isFDroidBuild ? null : <RowSections sections={[reports]} info="Crash_report_disclaimer" />}
      </List.Container>
    </ThemedSafeAreaView>
  );
}
