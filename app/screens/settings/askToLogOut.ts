import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import { showAlert } from '@/platform/alert';
import { cookies } from '@/platform/cookies';
import { store } from '@/store';
import { logout } from '@/store/actions/login';
import { readGeneratedPassword } from '@/sync/encryption/ownKeys';

const logOut = () => store.dispatch(logout());

/** The cookies of a sign-in on web pages would let the same account in again without asking. */
function settleCookies() {
  if (!store.getState().login.user.isFromWebView) return logOut();
  const hint = i18n.t(cookies.reachesOtherSites ? 'Clear_cookies_desc' : 'Clear_cookies_browser_hint');
  showConfirmationAlert({
    title: i18n.t('Clear_cookies_alert'),
    message: hint,
    confirmationText: i18n.t('Clear_cookies_yes'),
    dismissText: i18n.t('Clear_cookies_no'),
    onPress: () => void cookies.clear().then(logOut, showFailure),
    onCancel: logOut,
  });
}

export async function askToLogOut() {
  logEvent(events.SE_LOG_OUT);
  if (!(await readGeneratedPassword(store.getState().server.server))) {
    showConfirmationAlert({
      message: i18n.t('You_will_be_logged_out_of_this_application'),
      confirmationText: i18n.t('Logout'),
      onPress: settleCookies,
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
      { text: i18n.t('Log_out_anyway'), style: 'destructive', onPress: settleCookies },
    ],
  });
}
