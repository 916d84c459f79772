import i18n from '@/i18n';

import { showErrorAlert } from './alert';
import { errorText } from './errorText';
import { logError } from './log';

/** Tells that something the user asked for was not done. What the user called off needs no telling. */
export function showFailure(error: unknown): void {
  logError(error);
  const text = errorText(error);
  if (text) showErrorAlert(text, i18n.t('Oops'));
}
