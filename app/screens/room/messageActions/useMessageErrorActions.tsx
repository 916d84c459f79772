/*
 * Shows a sheet for a message that failed to be sent, once it is known whether something keeps it
 * from being encrypted. If so, the reason stands above the options, and where the room allows it,
 * sending in clear is offered between resending and copying. That choice asks the user first,
 * while the others act at once. The context taken at the press serves the whole course.
 */
import { useCallback } from 'react';

import i18n from '@/i18n';
import { askFirst } from '@/lib/alert';
import { logError } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import type { RowMessage } from '@/screens/message/MessageContext';
import { EncryptionStrip } from '@/screens/security/EncryptionBanner';
import { getContext, isCurrent, type ServerContext } from '@/sync/context';
import { deleteLocalMessage, findSecrecy, resendMessage, sendInClear } from '@/sync/messages';
import { useActionSheet } from '@/ui/ActionSheet';

import { explainRefusedReply } from '../explainRefusedReply';
import { copyWords } from './acts';

const REASON_HEIGHT = 44;

async function askToSendInClear(context: ServerContext, message: RowMessage, tmid?: string) {
  const isWanted = await askFirst({
    title: i18n.t('Send_unencrypted'),
    message: i18n.t('Send_unencrypted_hint'),
    confirmationText: i18n.t('Send'),
  });
  // The question may stay open for long, so the context is checked again before anything leaves
  // unencrypted.
  if (isWanted && isCurrent(context)) await sendInClear(context, message, tmid);
}

/** Answers what offers to send a failed message again, or to give it up, and tells why it can't be encrypted. */
export function useMessageErrorActions(tmid?: string): (message: RowMessage) => void {
  const { showActionSheet } = useActionSheet();
  return useCallback(
    (message) => {
      const context = getContext();
      if (!context) return;
      const resend = async () => {
        const thread = tmid ?? ('tmid' in message ? message.tmid : undefined);
        // Only an answer in a thread gets an explanation when the resend comes to nothing. If
        // resendMessage throws, this is skipped and the error is logged.
        if (!(await resendMessage(context, message, tmid)) && thread)
          await explainRefusedReply(context, thread);
      };
      const show = async () => {
        const { obstacle, isRoomFree } = await findSecrecy(context, message);
        // The sheet belongs to the context of the press, so it doesn't open over another one.
        if (!isCurrent(context)) return;
        // Spreading a falsy obstacle adds nothing, so without one the sheet has neither header nor
        // header height.
        showActionSheet({
          hasCancel: true,
          ...(obstacle && {
            customHeader: <EncryptionStrip text={obstacle} testID="message-unencrypted" />,
            headerHeight: REASON_HEIGHT,
          }),
          options: [
            {
              title: i18n.t('Resend'),
              icon: 'send',
              onPress: () => void resend().catch(logError),
            },
            ...(obstacle && isRoomFree
              ? [
                  {
                    title: i18n.t('Send_unencrypted'),
                    icon: 'people-outline',
                    // Unlike the other options, a failure here is shown to the user.
                    onPress: () => void askToSendInClear(context, message, tmid).catch(showFailure),
                  } as const,
                ]
              : []),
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
      };
      // If findSecrecy fails, the error is logged and no sheet opens.
      void show().catch(logError);
    },
    [showActionSheet, tmid],
  );
}
