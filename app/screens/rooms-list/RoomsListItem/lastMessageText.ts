import type { LastMessage } from '@/database';
import i18n from '@/i18n';
import { isUnreadable } from '@/lib/e2e';
import { messageWords } from '@/lib/messageWords';
import { plainPreview } from '@/screens/message/plainPreview';
import { SYSTEM_MESSAGES } from '@/screens/message/systemMessages';

type Options = {
  /** The room's type. */
  type?: string;
  /** The one who is logged in. */
  userId?: string;
};

function readBody(message: LastMessage): string {
  if (isUnreadable(message)) return i18n.t('Encrypted_message');
  const words = messageWords(message);
  const isNotice = SYSTEM_MESSAGES.includes(message.t ?? '');
  return words || isNotice ? plainPreview(words) : i18n.t('Message_not_shown');
}

/** The line under a room's name: who wrote last, and what. */
export function lastMessageText(
  lastMessage: LastMessage | null | undefined,
  { type, userId }: Options,
): string {
  const author = lastMessage?.u;
  if (!lastMessage || !author || lastMessage.pinned) return i18n.t('No_Message');
  if (lastMessage.t === 'jitsi_call_started') return i18n.t('Started_call', { userBy: author.username });

  const isMine = author._id === userId;
  const name = author.name || author.username;
  if (!lastMessage.msg && lastMessage.attachments && Object.keys(lastMessage.attachments).length > 0) {
    return i18n.t('User_sent_an_attachment', { user: isMine ? i18n.t('You') : name });
  }

  const body = readBody(lastMessage);
  if (isMine) return i18n.t('You_colon') + body;
  return type === 'd' ? body : `${name}: ${body}`;
}
