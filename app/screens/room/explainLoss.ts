import i18n from '@/i18n';

/** What to say of a room that is no longer its user's. The server tells only that it is over: left, deleted, or closed to them. */
export function explainLoss(type: string | undefined, name: string): string {
  if (type === 'l') return i18n.t('Conversation_gone');
  if (type === 'd') return i18n.t('Not_in_chat_any_more', { name });
  return i18n.t('Not_in_room_any_more', { channel: name });
}
