/*
 * Lists the app's settings as rows in sections. A row either leads to another page through
 * `leadTo`, which logs the visit and navigates, or acts on the spot: asking for a review, copying
 * the version, clearing the cache. In the master-detail layout the sidebar stands above the rows
 * and a profile row comes first.
 */
import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { onReviewPress } from '@/lib/review';
import type { ScreenProps } from '@/navigation/types';
import { STORE_REVIEW_LINK } from '@/platform/appStore';
import { isFDroidBuild } from '@/platform/buildSettings';
import { device } from '@/platform/device';
import { SidebarView } from '@/screens/rooms-list/SidebarView';
import { copyText } from '@/screens/shared/copyText';
import { type Row, RowSections } from '@/screens/shared/RowSections';
import { useAppSelector } from '@/store';
import { clearLocalData } from '@/sync/session/clearCache';
import { useColors } from '@/theme';
import * as List from '@/ui/List';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

function copyVersion() {
  // Read as a property, not called. The same text goes to analytics and to the clipboard, so the
  // event tells exactly what the user copied.
  const appVersion = device.getReadableVersion;
  logEvent(events.SE_COPY_APP_VERSION, { appVersion });
  void copyText(appVersion);
}

function clearCache() {
  logEvent(events.SE_CLEAR_LOCAL_SERVER_CACHE);
  // Nothing is deleted yet: `clearLocalData` is handed to the dialog and runs only when the user
  // confirms.
  showConfirmationAlert({
    message: i18n.t('This_will_clear_all_your_offline_data'),
    confirmationText: i18n.t('Clear'),
    onPress: clearLocalData,
  });
}

/** Where the rows lead, and what analytics knows that as. It doesn't count who looks at the notifications. */
const DESTINATIONS = {
  ProfileView: events.SE_GO_PROFILE,
  LanguageView: events.SE_GO_LANGUAGE,
  UserNotificationPrefView: undefined,
  DefaultBrowserView: events.SE_GO_DEFAULTBROWSER,
  ThemeView: events.SE_GO_THEME,
  SecurityPrivacyView: events.SE_GO_SECURITYPRIVACY,
};

export function SettingsView({ navigation }: ScreenProps<'SettingsView'>) {
  const { dangerColor } = useColors();
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);

  // Gives the part that navigating rows share, to be spread into a row with its own title and test
  // id. A route must be a key of `DESTINATIONS`, so a new page needs an entry there before a row
  // can lead to it.
  const leadTo = (route: keyof typeof DESTINATIONS): Partial<Row> => ({
    showActionIndicator: true,
    onPress: () => {
      logEvent(DESTINATIONS[route]);
      // Each of the two pages leads to the other: a second copy would pile up.
      navigation.navigate(route, undefined, { pop: true });
    },
  });

  // An array of its own, because it makes up a whole section, whereas the rows below are single
  // and get grouped when rendered.
  const account: Row[] = [{ title: 'Profile', testID: 'settings-profile', ...leadTo('ProfileView') }];
  const language: Row = {
    title: 'Change_Language',
    testID: 'settings-view-language',
    ...leadTo('LanguageView'),
  };
  const review: Row = {
    title: 'Review_this_app',
    testID: 'settings-view-review-app',
    showActionIndicator: true,
    onPress: onReviewPress,
  };
  const notifications: Row = {
    title: 'Notifications',
    testID: 'legal-privacy-button',
    ...leadTo('UserNotificationPrefView'),
  };
  const browser: Row = {
    title: 'Default_browser',
    testID: 'settings-view-default-browser',
    ...leadTo('DefaultBrowserView'),
  };
  const theme: Row = { title: 'Theme', testID: 'settings-view-theme', ...leadTo('ThemeView') };
  const security: Row = {
    title: 'Security_and_privacy',
    testID: 'settings-view-security-privacy',
    ...leadTo('SecurityPrivacyView'),
  };
  // The title is finished text with the version in it, not a translation key, so translating is
  // turned off for this row.
  const version: Row = {
    title: `App版本:${device.getVersion}`,
    translateTitle: false,
    testID: 'settings-view-server-version',
    onPress: copyVersion,
  };
  const cache: Row = {
    title: 'Clear_cache',
    testID: 'settings-view-clear-cache',
    color: dangerColor,
    showActionIndicator: true,
    onPress: clearCache,
  };

  // Without master-detail the account section is an empty array, and the others keep their places
  // in the list. The review row needs two things: a build that isn't for F-Droid and a known store
  // link.
  return (
    <ThemedSafeAreaView testID="settings-view">
      <ThemedStatusBar />
      <List.Container testID="settings-view-list">
        {isMasterDetail ? <SidebarView /> : null}
        <RowSections
          sections={[
            isMasterDetail ? account : [],
            [
              ...(!isFDroidBuild && STORE_REVIEW_LINK ? [review] : []),
              notifications,
              browser,
              theme,
              language,
              security,
            ],
            [version],
            [cache],
          ]}
        />
      </List.Container>
    </ThemedSafeAreaView>
  );
}
