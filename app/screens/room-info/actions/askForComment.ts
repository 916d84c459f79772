import i18n from '@/i18n';
import { showPrompt } from '@/platform/alert';

/** What the agent says at the end of a conversation; nothing when it shall go on. */
export const askForComment = () =>
  new Promise<string | undefined>((resolve) =>
    showPrompt({
      title: i18n.t('Closing_chat'),
      message: i18n.t('Please_add_a_comment'),
      buttons: [
        { text: i18n.t('Cancel'), style: 'cancel', onPress: () => resolve(undefined) },
        { text: i18n.t('Submit'), onPress: (text = '') => resolve(text) },
      ],
      cancelable: true,
    }),
  );
