import { setStringAsync } from 'expo-clipboard';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';

/** Puts a text on the clipboard and tells how that went. */
export async function copyText(text: string, message = i18n.t('Copied_to_clipboard')) {
  const isCopied = await setStringAsync(text).catch(() => false);
  if (isCopied) AppEventEmitter.emit('Toast', { message });
  else showErrorAlert(i18n.t('There_was_an_error_while_action', { action: i18n.t('Copy') }), i18n.t('Oops'));
}
