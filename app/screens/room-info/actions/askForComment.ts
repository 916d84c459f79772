import i18n from '@/i18n';
import { oneFor } from '@/lib/oneFor';
import { showPrompt } from '@/platform/alert';
import type { ServerContext } from '@/sync/context';

/** By conversation: the server may refuse to close it, and nobody is to write the comment again. */
const commentsOf = oneFor((_: ServerContext) => new Map<string, string>());

/** What the agent says at the end of a conversation; nothing when it shall go on. */
export function askForComment(context: ServerContext, rid: string): Promise<string | undefined> {
  const comments = commentsOf(context);
  return new Promise((resolve) => {
    const submit = (text = '') => {
      comments.set(rid, text);
      resolve(text);
    };
    showPrompt({
      title: i18n.t('Closing_chat'),
      message: i18n.t('Please_add_a_comment'),
      value: comments.get(rid),
      buttons: [
        { text: i18n.t('Cancel'), style: 'cancel', onPress: () => resolve(undefined) },
        { text: i18n.t('Submit'), onPress: submit },
      ],
      cancelable: true,
    });
  });
}
