import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { showFailure } from '@/lib/showFailure';
import { store } from '@/store';
import { isOmnichannelStatusAvailable } from '@/store/selectors';
import { getContext } from '@/sync/context';

let isChanging = false;

/** The server only knows how to turn the status round, so twice would be as good as never. */
export async function becomeAvailable() {
  const context = getContext();
  if (!context || isChanging || isOmnichannelStatusAvailable(store.getState().login.user)) return;
  isChanging = true;
  try {
    await context.client.changeLivechatStatus();
  } catch (error) {
    showFailure(error);
  } finally {
    isChanging = false;
  }
}

/** Asks an agent who takes no visitors at the moment whether to begin. */
export const askToBeAvailable = () =>
  showConfirmationAlert({
    message: i18n.t('Omnichannel_enable_alert'),
    confirmationText: i18n.t('Yes'),
    onPress: () => void becomeAvailable(),
  });
