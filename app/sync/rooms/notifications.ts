import i18n from '@/i18n';
import { AppEventEmitter, type InAppNotification } from '@/lib/appEvents';
import { E2E_MESSAGE_TYPE, isUnreadable } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { getRoomAvatar, getRoomTitle, getSenderName } from '@/lib/rooms';
import { name } from '@/lib/shapes';
import { store } from '@/store';

import { isCurrent, type ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import type { MessagePayload } from '../messages/types';

/** The text of an encrypted message, or that it is one: its cipher is never shown. */
async function readSealed(context: ServerContext, message: MessagePayload): Promise<string> {
  const [decrypted] = await getEncryption(context).decryptMessages([message]);
  return isUnreadable(decrypted!) ? i18n.t('Encrypted_message') : decrypted!.msg!;
}

/** Names the room as the app does. */
async function complete(
  context: ServerContext,
  notification: InAppNotification,
): Promise<Partial<InAppNotification>> {
  const { rid = '', message, sender, type } = notification.payload;
  const { settings, login } = store.getState();
  const room = await context.database.find('subscriptions', rid);
  const named = room && {
    title: getRoomTitle(room, settings, login.user.username),
    avatar: getRoomAvatar(room),
  };
  if (message?.t !== E2E_MESSAGE_TYPE) return { ...named };

  const text = await readSealed(context, { ...message, rid } as MessagePayload);
  const isDirect = (room?.t ?? type) === 'd' || !sender;
  return { ...named, text: isDirect ? text : `${getSenderName(sender, settings)}: ${text}` };
}

/** Tells the app of a message that came while it is open. */
export async function announce(context: ServerContext, notification: InAppNotification) {
  const completed = { ...notification, ...(await complete(context, notification).catch(logError)) };
  if (isCurrent(context))
    AppEventEmitter.emit('NotificationInApp', {
      ...completed,
      title: name(completed.title),
      // It begins with the sender's name.
      text: name(completed.text) ?? '',
    });
}
