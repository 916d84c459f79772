import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { events, logError, logEvent } from '@/lib/log';
import { getRoomTitle } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import { showAlert } from '@/platform/alert';
import { cookies } from '@/platform/cookies';
import { store } from '@/store';
import { logout } from '@/store/actions/login';
import { getContext } from '@/sync/context';
import { isPasswordUnsaved } from '@/sync/encryption/ownKeys';
import { findUnsent } from '@/sync/session/findUnsent';

const MOST_NAMED = 5;
const LONGEST_TEXT = 30;

/** The cookies of a sign-in on web pages would let the same account in again without asking. */
function settleCookies(logOut: () => void) {
  if (!store.getState().login.user.isFromWebView) return logOut();
  // Both answers log out, so that neither may be what closing the question means.
  showAlert({
    title: i18n.t('Clear_cookies_alert'),
    message: i18n.t(cookies.reachesOtherSites ? 'Clear_cookies_desc' : 'Clear_cookies_browser_hint'),
    buttons: [
      { text: i18n.t('Clear_cookies_no'), onPress: logOut },
      { text: i18n.t('Clear_cookies_yes'), onPress: () => void cookies.clear().then(logOut, showFailure) },
    ],
  });
}

/** What the user wrote and would lose, as the dialog shows it. */
async function describeUnsent(): Promise<string | undefined> {
  const context = getContext();
  const unsent = context ? await findUnsent(context).catch(logError) : undefined;
  if (!unsent?.length) return undefined;
  const { settings, login } = store.getState();
  const lines = unsent.slice(0, MOST_NAMED).map(({ room, roomName, text }) => {
    const place = room ? getRoomTitle(room, settings, login.user.username) : roomName;
    const start = text.length > LONGEST_TEXT ? `${text.slice(0, LONGEST_TEXT)}…` : text;
    return place ? `${place}: ${start}` : start;
  });
  const further = unsent.length > MOST_NAMED ? [`… (${unsent.length})`] : [];
  return [i18n.t('Unsent_lost_at_logout'), ...lines, ...further].join('\n');
}

async function ask() {
  logEvent(events.SE_LOG_OUT);
  const context = getContext();
  const isStillThere = () => getContext() === context;
  // Cookies take a while to clear: the user may have gone to another server, where nobody asked for it.
  const logOut = () => void (isStillThere() && store.dispatch(logout()));
  const confirm = () => settleCookies(logOut);
  const [unsent, isUnsaved] = await Promise.all([describeUnsent(), context && isPasswordUnsaved(context)]);
  if (!isStillThere()) return;
  if (!isUnsaved) {
    showConfirmationAlert({
      message: unsent ?? i18n.t('You_will_be_logged_out_of_this_application'),
      confirmationText: i18n.t(unsent ? 'Log_out_anyway' : 'Logout'),
      onPress: confirm,
    });
    return;
  }
  // The password goes with the session, and without it nobody opens the encrypted history again.
  showAlert({
    title: i18n.t('Encryption_password_unsaved'),
    message: [i18n.t('Encryption_password_unsaved_hint'), unsent].filter(Boolean).join('\n\n'),
    buttons: [
      { text: i18n.t('Cancel'), style: 'cancel' },
      {
        text: i18n.t('Save_encryption_password'),
        onPress: () => NavigationService.navigate('E2ESaveYourPasswordView'),
      },
      { text: i18n.t('Log_out_anyway'), style: 'destructive', onPress: confirm },
    ],
  });
}

let asking: Promise<void> | undefined;

/** Whoever gets no answer at once may press again, and is asked once. */
export function askToLogOut() {
  asking ??= ask().finally(() => (asking = undefined));
}
