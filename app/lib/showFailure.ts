import i18n from '@/i18n';
import { isFailure } from '@/platform/failure';

import { showErrorAlert } from './alert';
import { errorText } from './errorText';
import { logError } from './log';

/** Tells that something the user asked for was not done. What the user called off needs no telling. */
export function showFailure(error: unknown, title = i18n.t('Oops')): void {
  logError(error);
  const text = errorText(error);
  // A title would say that it was not done, where nobody knows.
  if (text) showErrorAlert(text, isFailure(error, 'Answer_missing') ? undefined : title);
}
