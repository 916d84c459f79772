import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';

/** Tells that something the user asked for was not done. */
export function showFailure(error: unknown): void {
  logError(error);
  const text = errorText(error);
  if (text) showErrorAlert(text, i18n.t('Oops'));
}
