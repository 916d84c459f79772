import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { store } from '@/store';
import { logout } from '@/store/actions/login';

export function askToLogOut() {
  logEvent(events.SE_LOG_OUT);
  showConfirmationAlert({
    message: i18n.t('You_will_be_logged_out_of_this_application'),
    confirmationText: i18n.t('Logout'),
    onPress: () => store.dispatch(logout()),
  });
}
