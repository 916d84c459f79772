/*
 * Shows a sheet for a message that failed to be sent, from which it can be sent again, copied or
 * deleted on the device. The context is taken when the sheet is asked for, and without one nothing
 * opens. The choices run unawaited, and a failure of theirs is logged.
 */
import { useCallback } from 'react';

import i18n from '@/i18n';
import { logError } from '@/lib/log';
import type { RowMessage } from '@/screens/message/MessageContext';
import { getContext } from '@/sync/context';
import { deleteLocalMessage, resendMessage } from '@/sync/messages';
import { useActionSheet } from '@/ui/ActionSheet';

import { explainRefusedReply } from '../explainRefusedReply';
import { copyWords } from './acts';

/** Answers what offers to send a failed message again, or to give it up. */
export function useMessageErrorActions(tmid?: string): (message: RowMessage) => void {
  const { showActionSheet } = useActionSheet();
  return useCallback(
    (message) => {
      const context = getContext();
      if (!context) return;
      const resend = async () => {
        // The thread on the screen goes before the message's own. Not every kind of row has a
        // tmid, hence the check with "in". Without a thread, a resend that comes to nothing is
        // left unexplained.
        const thread = tmid ?? ('tmid' in message ? message.tmid : undefined);
        if (!(await resendMessage(context, message, tmid)) && thread)
          await explainRefusedReply(context, thread);
      };
      showActionSheet({
        hasCancel: true,
        options: [
          {
            title: i18n.t('Resend'),
            icon: 'send',
            onPress: () => void resend().catch(logError),
          },
          {
            title: i18n.t('Copy'),
            icon: 'copy',
            onPress: () => void copyWords(message).catch(logError),
          },
          {
            title: i18n.t('Delete'),
            icon: 'delete',
            danger: true,
            onPress: () => void deleteLocalMessage(context, message, tmid).catch(logError),
          },
        ],
      });
    },
    [showActionSheet, tmid],
  );
}
