import i18n from '@/i18n';
import { formatMessageTime } from '@/lib/dates';
import { isUnreadable } from '@/lib/e2e';
import { messageWords } from '@/lib/messageWords';
import { getContext } from '@/sync/context';
import { followAttachments } from '@/sync/messages';
import { findPresent } from '@/sync/people/people';

import { findAuthor } from './findAuthor';
import type { RowMessage } from './MessageContext';
import { nameAttachments } from './parts/attachmentName';
import { plainPreview } from './plainPreview';

/** What a screen reader says of a message: who wrote it, when and what. */
export function describeMessage(
  message: RowMessage,
  text = messageWords(message),
  timeFormat?: string | null,
): string {
  const { alias, name } = findAuthor({ u: message.u && findPresent(message.u), alias: message.alias });
  const attachments = followAttachments(getContext(), message).read();
  return i18n.t('Message_accessibility', {
    user: alias ? `${alias} @${name}` : name,
    time: formatMessageTime(message.ts, timeFormat),
    message: isUnreadable(message)
      ? i18n.t('Encrypted_message')
      : [plainPreview(text), nameAttachments(attachments)].filter(Boolean).join(', '),
  });
}
