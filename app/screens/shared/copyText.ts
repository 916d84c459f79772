import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { showAlert } from '@/platform/alert';
import { clipboard } from '@/platform/clipboard';

async function copy(text: string, message: string, onRefusal: () => void) {
  if (await clipboard.write(text)) AppEventEmitter.emit('Toast', { message });
  else onRefusal();
}

const tellFailure = () =>
  showErrorAlert(i18n.t('There_was_an_error_while_action', { action: i18n.t('Copy') }), i18n.t('Oops'));

/** Puts a text on the clipboard and tells how that went. */
export function copyText(text: string, message = i18n.t('Copied_to_clipboard')): Promise<void> {
  // To Safari, a finger has pressed nothing before it is lifted, however long it lies there.
  const askForPress = () =>
    showAlert({
      title: i18n.t('Copy'),
      message: text,
      buttons: [
        { text: i18n.t('Cancel'), style: 'cancel' },
        { text: i18n.t('Copy'), onPress: () => void copy(text, message, tellFailure) },
      ],
      cancelable: true,
    });
  return copy(text, message, clipboard.wantsPress ? askForPress : tellFailure);
}
