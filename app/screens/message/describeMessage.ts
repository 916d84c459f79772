import i18n, { type TextKey } from '@/i18n';
import { formatMessageTime } from '@/lib/dates';
import { isUnreadable } from '@/lib/e2e';
import { MessageStatus } from '@/lib/messageStatus';
import { getContext } from '@/sync/context';
import { followAttachments } from '@/sync/messages';
import { findPresent } from '@/sync/people/people';

import { findAuthor } from './findAuthor';
import { findNamed } from './markdown/findNamed';
import type { RowMessage } from './MessageContext';
import type { MessageHost } from './MessageHost';
import { nameAttachments } from './parts/attachmentName';
import { plainPreview } from './plainPreview';
import { readText } from './readText';

function readWords(message: RowMessage, host: MessageHost, substitute: TextKey | undefined): string {
  // What hangs on a message is hidden with it, but not encrypted.
  if (substitute === 'Message_Ignored') return i18n.t(substitute);
  // People are called in it as they are on the screen.
  const nameOf = (written: string) => {
    const named = findNamed(written, message.mentions ?? undefined, ({ username }) => username);
    const person = named && findPresent(named.found);
    return (person?.name || person?.username || '') + (named?.rest ?? '') || written;
  };
  const attachments = followAttachments(getContext(), message).read();
  const words = substitute ? i18n.t(substitute) : plainPreview(readText(message, host), nameOf);
  return [words, nameAttachments(attachments)].filter(Boolean).join(', ');
}

/**
 * What a screen reader says of a message: who wrote it, when and what, and first of all if it was not sent. A substitute is
 * what stands in place of its words.
 */
export function describeMessage(
  message: RowMessage,
  host: MessageHost,
  substitute: TextKey | undefined = isUnreadable(message) ? 'Encrypted_message' : undefined,
): string {
  const { alias, name } = findAuthor({ u: message.u && findPresent(message.u), alias: message.alias });
  const description = i18n.t('Message_accessibility', {
    user: alias ? `${alias} @${name}` : name,
    time: formatMessageTime(message.ts, host.timeFormat),
    message: readWords(message, host, substitute),
  });
  return message.status === MessageStatus.ERROR ? `${i18n.t('Not_sent')}: ${description}` : description;
}
