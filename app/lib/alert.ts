import i18n from '@/i18n';
import { showAlert } from '@/platform/alert';

/** Tells of an error that the user has to acknowledge. */
export function showErrorAlert(message: string, title?: string, onPress?: () => void): void {
  showAlert({ title, message, buttons: [{ text: 'OK', onPress }], cancelable: true });
}

type Confirmation = {
  title?: string;
  message?: string;
  confirmationText: string;
  dismissText?: string;
  onPress: () => void;
  onCancel?: () => void;
};

/** Asks before something that can't be undone. */
export function showConfirmationAlert({
  title,
  message,
  confirmationText,
  dismissText = i18n.t('Cancel'),
  onPress,
  onCancel,
}: Confirmation): void {
  showAlert({
    title: title || i18n.t('Are_you_sure_question_mark'),
    message,
    buttons: [
      { text: dismissText, style: 'cancel', onPress: onCancel },
      { text: confirmationText, style: 'destructive', onPress },
    ],
    cancelable: false,
  });
}

/** Whether the user really wants it. */
export const askFirst = (question: Omit<Confirmation, 'onPress' | 'onCancel'>) =>
  new Promise<boolean>((resolve) =>
    showConfirmationAlert({
      ...question,
      onPress: () => resolve(true),
      onCancel: () => resolve(false),
    }),
  );
