/*
 * Draws the user's card, sections of menu rows, the buttons to log out and to delete the account,
 * and two legal links. User and membership come from the store, and the rows are built anew at
 * each render by small helpers: entry makes a row, while open and openPage make the handlers that
 * navigate. Deletion takes a detour: its button opens the NoticeDialog through a ref, and the
 * action is dispatched from a callback handed to that dialog.
 */
import { useRef } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { hasMemberServices } from '@/client/operations/membership';
import i18n from '@/i18n';
import { openLink } from '@/navigation/openLink';
import type { ScreenProps } from '@/navigation/types';
import { CUSTOMER_SERVICE_USERNAME, LEGAL_PAGES } from '@/platform/buildSettings';
import { Avatar } from '@/screens/shared/Avatar';
import { type Row, RowSections } from '@/screens/shared/RowSections';
import { useDrawerButton } from '@/screens/shared/useDrawerButton';
import { useAppDispatch, useAppSelector } from '@/store';
import { deleteUser } from '@/store/actions/login';
import { getUserSelector } from '@/store/selectors';
import { contactMember } from '@/sync/links/contactMember';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import type { GlyphName } from '@/ui/CustomIcon';
import * as List from '@/ui/List';
import { NoticeDialog, type NoticeDialogHandle } from '@/ui/NoticeDialog';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { askToLogOut } from './askToLogOut';

/** The user's own page. */
export function ProfileView({ navigation }: ScreenProps<'ProfileView'>) {
  const colors = useColors();
  const dispatch = useAppDispatch();
  // The defaults give the avatar, the username line and the delete action strings even when the
  // store's user lacks those fields. The name has no default, so it may be undefined where it is
  // drawn.
  const { id = '', username = '', name, token = '' } = useAppSelector(getUserSelector);
  // Decides whether the rows for inviting, teams and the inviter are there. They come and go with
  // the store, without the page being opened again.
  const isMember = useAppSelector(({ server }) => hasMemberServices(server));
  const notice = useRef<NoticeDialogHandle>(null);

  useDrawerButton(navigation, 'settings-view-drawer');

  // Opening the dialog dispatches nothing; the deletion waits in the callback passed last. It uses
  // the token and id of the render in which the button was pressed. While no dialog is mounted the
  // ref is null, and a press does nothing.
  const askToDeleteAccount = () =>
    notice.current?.show('- 严重警告 -', <DeletionWarning />, '取消操作', '确认删除账户', undefined, () =>
      dispatch(deleteUser({ token, uid: id })),
    );

  // Makes what the rows of this page have in common. Where a row needs more, the result is spread
  // and added to, as with the rightInfo of the invitation and the red color of the complaint row.
  const entry = (
    title: string,
    glyph: GlyphName,
    color: string,
    testID: string,
    onPress: () => void,
  ): Row => ({
    title,
    testID,
    onPress,
    left: () => <List.Icon name={glyph} color={color} />,
    showActionIndicator: true,
  });

  // Gives back a handler, so that open('MyTeamView') in the sections below navigates at the press
  // and not while rendering. With pop, a stack that already holds the route goes back to it
  // instead of adding a second one. The undefined stands in the place of the route's params.
  const open = (route: 'InviteFriendView' | 'MyTeamView' | 'MyInvitorView') => () =>
    navigation.navigate(route, undefined, { pop: true });
  // The avatar and the first row share this, so both lead to the same page.
  const openUserInfo = () => navigation.navigate('UserInfoView', undefined, { pop: true });

  // Each press opens a page of its own.
  const openPage = (page: string, title: string) => () => navigation.push('WebsiteView2', { page, title });

  // Rows take a key such as 'my_post', while openPage is given finished text, because its title
  // travels on as a route param. For a non-member the third section is an empty list and not left
  // out, so RowSections has to cope with a section without rows.
  const sections = [
    [entry('UserInfo', 'all-contacts-in-queue', '#30a169', 'legal-terms-button', openUserInfo)],
    [
      entry(
        'my_post',
        'clipboard',
        '#eaa750',
        'my-post-button',
        openPage('/pages/project/mine?type=0', i18n.t('my_post')),
      ),
      entry(
        'my_view',
        'auditing',
        '#3d79af',
        'my-view-button',
        openPage('/pages/project/mine?type=1', i18n.t('my_view')),
      ),
    ],
    isMember
      ? [
          {
            ...entry('invite_friend', 'user-add', '#db5861', 'legal-terms-button', open('InviteFriendView')),
            rightInfo: '领现金红包',
          },
          entry('my_teams', 'teams', '#eebe0d', 'legal-privacy-button', open('MyTeamView')),
          entry('my_inviter', 'user-forward', '#7570bc', 'settings-view-license', open('MyInvitorView')),
        ]
      : [],
    [
      entry('Settings', 'administration', '#d6d330', 'profile-terms-button', () =>
        navigation.navigate('SettingsView', undefined, { pop: true }),
      ),
      entry('Contact_us', 'mail', '#a3b859', 'profile-view-contact', () =>
        contactMember(CUSTOMER_SERVICE_USERNAME, 'ProfileView'),
      ),
    ],
    [
      {
        ...entry(
          'report_center',
          'notification',
          '#ea3636',
          'legal-terms-button',
          openPage('/pages/project/complaint', '举报中心'),
        ),
        color: '#ea3636',
      },
    ],
  ];

  // The dialog is mounted from the start, beside the ScrollView and not within it, so that its ref
  // is set by the time the delete button can be pressed.
  return (
    <ThemedSafeAreaView testID="userInfo-view">
      <ThemedStatusBar />
      <ScrollView testID="contacts-view-list" contentContainerStyle={styles.content} {...scrollPersistTaps}>
        <View style={styles.card} testID="profile-view-avatar">
          <Avatar text={username} type="d" size={100} label={name} onPress={openUserInfo} />
          <Text
            style={[
              sharedStyles.textMedium,
              sharedStyles.textAlignCenter,
              styles.name,
              { color: colors.titleText },
            ]}
          >
            {name}
          </Text>
          <View style={styles.account}>
            <Text style={[sharedStyles.textRegular, styles.small, { color: colors.auxiliaryText }]}>
              Halvora号:
            </Text>
            <Text selectable style={[sharedStyles.textRegular, styles.username, { color: colors.tintColor }]}>
              {username}
            </Text>
          </View>
        </View>
        <RowSections sections={sections} />
        <Button
          title={i18n.t('Logout')}
          onPress={askToLogOut}
          style={styles.button}
          testID="profile-view-logout-other-locations"
        />
        <Button
          title="删除账号"
          color="#ffffff"
          backgroundColor={colors.dangerColor}
          onPress={askToDeleteAccount}
          style={styles.button}
          testID="profile-view-destroy"
        />
        <View style={styles.legal}>
          <LegalLink title="《用户协议》" url={LEGAL_PAGES.agreement} />
          <LegalLink title="《隐私政策》" url={LEGAL_PAGES.privacy} />
        </View>
      </ScrollView>
      <NoticeDialog ref={notice} />
    </ThemedSafeAreaView>
  );
}

/** The dialog around it is white in every theme. */
function DeletionWarning() {
  return (
    <>
      <Text style={[sharedStyles.textRegular, styles.warning]}>
        此操作将删除您在平台上的登录账户，及该账户下相关数据都将被一并删除。
      </Text>
      <Text style={[sharedStyles.textRegular, styles.warning, styles.question]}>
        此操作不可逆，您确认要删除该账号吗？
      </Text>
    </>
  );
}

/**
 * Unlike the menu rows that push WebsiteView2, this hands its address to openLink.
 */
function LegalLink({ title, url }: { title: string; url: string }) {
  const { tintColor } = useColors();
  return (
    <Text
      accessibilityRole="link"
      onPress={() => openLink(url)}
      style={[sharedStyles.textBold, styles.legalLink, { color: tintColor }]}
    >
      {title}
    </Text>
  );
}

/**
 * The content is a column of at most 540, centred in a wider window. The account line is fixed to
 * ltr, so its label stays to the left of the username in right-to-left languages too. The warning
 * has a fixed dark colour instead of a themed one, as light text would vanish on the white dialog.
 */
const styles = StyleSheet.create({
  content: { width: '100%', maxWidth: 540, alignSelf: 'center', padding: 15, paddingBottom: 0 },
  card: { alignItems: 'center', paddingBottom: 12 },
  name: { fontSize: 16, marginTop: 12 },
  account: { direction: 'ltr', flexDirection: 'row', alignItems: 'baseline', gap: 4, marginTop: 4 },
  small: { fontSize: 12 },
  username: { fontSize: 16 },
  button: { marginTop: 12 },
  legal: { flexDirection: 'row', justifyContent: 'center', paddingVertical: 8 },
  legalLink: { fontSize: 12, paddingVertical: 16, paddingHorizontal: 4 },
  warning: { fontSize: 12, lineHeight: 20, color: '#2f343d' },
  question: { padding: 8 },
});
