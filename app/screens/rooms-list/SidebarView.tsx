import { ScrollView, StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { events, findEvent, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import * as List from '@/ui/List';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { Touchable } from '@/ui/Touchable';

import { canAdminister, openAdministration } from '../settings/administration';
import { askToLogOut } from '../settings/askToLogOut';
import { Avatar } from '../shared/Avatar';
import { StatusGlyph } from '../shared/StatusGlyph';
import { SidebarEntry } from './SidebarEntry';

type Props = {
  /** Of the drawer; on a tablet there is none. */
  navigation?: { closeDrawer(): void };
  state?: { routeNames: string[]; index: number };
};

/** The drawer's content. In the settings of a tablet it only says who is logged in. */
export function SidebarView({ navigation, state }: Props) {
  const colors = useColors();
  const isMasterDetail = useAppSelector(({ app }) => app.isMasterDetail);
  const baseUrl = useAppSelector(({ server }) => server.server);
  const user = useAppSelector(getUserSelector);
  const allowsStatusText = useAppSelector(({ settings }) => settings.Accounts_AllowUserStatusMessageChange);
  const isAdministrator = useAppSelector(({ permissions }) => canAdminister(permissions, user.roles));
  const currentRoute = state?.routeNames[state.index];

  const go = (route: 'ChatsStackNavigator' | 'ProfileStackNavigator') => {
    logEvent(findEvent(`SIDEBAR_GO_${route.replace('StackNavigator', '').toUpperCase()}`));
    NavigationService.navigate(route);
    navigation?.closeDrawer();
  };
  const editStatus = () => {
    logEvent(events.SIDEBAR_GO_STATUS);
    // Over the open drawer, which shows the new status afterwards.
    NavigationService.navigate('StatusView');
  };
  const administer = () => {
    logEvent(events.SIDEBAR_GO_ADMINPANEL);
    openAdministration(baseUrl);
    navigation?.closeDrawer();
  };
  const icon = (name: GlyphName) => <CustomIcon name={name} size={20} color={colors.titleText} />;

  return (
    <ThemedSafeAreaView
      vertical={isMasterDetail}
      style={{ backgroundColor: isMasterDetail ? colors.backgroundColor : colors.focusedBackground }}
      testID="sidebar-view"
    >
      <ScrollView {...scrollPersistTaps}>
        <Touchable
          onPress={navigation?.closeDrawer}
          disabled={!navigation}
          style={styles.card}
          testID="sidebar-close-drawer"
        >
          <Avatar text={user.username} size={30} />
          <View style={styles.names}>
            <Text
              numberOfLines={1}
              style={[sharedStyles.textMedium, styles.name, { color: colors.titleText }]}
            >
              {user.name}
            </Text>
            <Text
              numberOfLines={1}
              accessibilityLabel={`Connected to ${baseUrl}`}
              style={[sharedStyles.textRegular, styles.username, { color: colors.titleText }]}
            >
              {user.username}
            </Text>
          </View>
        </Touchable>
        <List.Separator style={styles.separator} />
        {allowsStatusText ? (
          <SidebarEntry
            text={user.statusText || i18n.t('Edit_Status')}
            left={<StatusGlyph status={user.status} size={24} />}
            right={icon('edit')}
            onPress={editStatus}
            testID="sidebar-custom-status"
          />
        ) : null}
        {isMasterDetail ? null : (
          <>
            <List.Separator style={styles.separator} />
            <SidebarEntry
              text={i18n.t('Home')}
              left={icon('home')}
              onPress={() => go('ChatsStackNavigator')}
              testID="sidebar-chats"
            />
            <SidebarEntry
              text={i18n.t('UserInfo')}
              left={icon('user')}
              onPress={() => go('ProfileStackNavigator')}
              current={currentRoute === 'ProfileStackNavigator'}
              testID="sidebar-profile"
            />
            <SidebarEntry
              text={i18n.t('Logout')}
              left={icon('logout')}
              onPress={askToLogOut}
              testID="sidebar-logout"
            />
          </>
        )}
        {isAdministrator ? (
          <>
            <List.Separator style={styles.separator} />
            <SidebarEntry
              text={i18n.t('Admin_Panel')}
              left={icon('settings')}
              onPress={administer}
              current={currentRoute === 'AdminPanelStackNavigator'}
              testID="sidebar-admin"
            />
          </>
        ) : null}
        {isMasterDetail ? null : <List.Separator style={styles.separator} />}
      </ScrollView>
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 10,
    paddingVertical: 12,
    outlineOffset: -2,
  },
  names: { flex: 1, marginStart: 10 },
  name: { fontSize: 16 },
  username: { fontSize: 14 },
  separator: { marginVertical: 4 },
});
