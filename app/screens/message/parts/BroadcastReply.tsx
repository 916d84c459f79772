/*
 * Draws a reply button that calls replyBroadcast from the message context, and draws nothing where
 * the context doesn't offer it.
 */
import i18n from '@/i18n';

import { useMessageContext } from '../MessageContext';
import { PartButton } from './PartButton';

/** Answers a message to many in private. */
export function BroadcastReply() {
  const { replyBroadcast } = useMessageContext();
  if (!replyBroadcast) return null;
  return (
    <PartButton
      icon="arrow-back"
      iconSize={20}
      label={i18n.t('Reply')}
      onPress={replyBroadcast}
      testID="message-broadcast-reply"
    />
  );
}
