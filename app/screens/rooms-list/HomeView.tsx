/*
 * Shows the name and username of the logged-in user above a logout button. The user is read from
 * the shell's store, and the button leads through a confirmation alert to a logout dispatched to
 * that same store.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { useAppDispatch, useAppSelector } from '@/shell/store';
import { logout } from '@/shell/store/actions/login';
import { useColors } from '@/shell/theme';
import { Button } from '@/ui/Button';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/** Says who is logged in, and lets them leave. */
export function HomeView() {
  const colors = useColors();
  const dispatch = useAppDispatch();
  const user = useAppSelector((state) => state.login.user);

  // Only opens the alert. The logout is handed over as its onPress, so pressing the button alone
  // changes nothing in the store.
  const leave = () =>
    showConfirmationAlert({
      message: i18n.t('You_will_be_logged_out_of_this_application'),
      confirmationText: i18n.t('Logout'),
      onPress: () => dispatch(logout()),
    });

  return (
    <ThemedSafeAreaView testID="home-view">
      <ThemedStatusBar />
      <View style={styles.content}>
        <Text style={[sharedStyles.textSemibold, styles.name, { color: colors.titleText }]}>
          {user.name || user.username}
        </Text>
        <Text style={[sharedStyles.textRegular, styles.username, { color: colors.auxiliaryText }]}>
          {user.username ? `@${user.username}` : ''}
        </Text>
        <Button
          title={i18n.t('Logout')}
          type="secondary"
          onPress={leave}
          style={styles.button}
          testID="home-view-logout"
        />
      </View>
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  name: { fontSize: 20 },
  username: { fontSize: 16, marginTop: 4, marginBottom: 32 },
  button: { minWidth: 200 },
});
