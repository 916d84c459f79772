import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { showAlert } from '@/platform/alert';
import { store } from '@/store';
import { logout } from '@/store/actions/login';
import { readGeneratedPassword } from '@/sync/encryption/ownKeys';

const logOut = () => store.dispatch(logout());

export async function askToLogOut() {
  logEvent(events.SE_LOG_OUT);
  if (!(await readGeneratedPassword(store.getState().server.server))) {
    showConfirmationAlert({
      message: i18n.t('You_will_be_logged_out_of_this_application'),
      confirmationText: i18n.t('Logout'),
      onPress: logOut,
    });
    return;
  }
  // The password goes with the session, and without it nobody opens the encrypted history again.
  showAlert({
    title: i18n.t('Encryption_password_unsaved'),
    message: i18n.t('Encryption_password_unsaved_hint'),
    buttons: [
      { text: i18n.t('Cancel'), style: 'cancel' },
      {
        text: i18n.t('Save_encryption_password'),
        onPress: () => NavigationService.navigate('E2ESaveYourPasswordView'),
      },
      { text: i18n.t('Log_out_anyway'), style: 'destructive', onPress: logOut },
    ],
  });
}
