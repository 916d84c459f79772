import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { areReplaced } from '@/platform/pieces';
import { system } from '@/platform/system';

/**
 * For code or words that could not be fetched: after an update they come only with a new start. Whether and when is the user's choice,
 * who may be writing. Answers whether that was the reason.
 */
export async function offerRestart(): Promise<boolean> {
  const isReason = await areReplaced();
  if (isReason) {
    showConfirmationAlert({
      title: i18n.t('App_updated'),
      confirmationText: i18n.t('Restart_app'),
      onPress: () => system.restartApp(),
    });
  }
  return isReason;
}
