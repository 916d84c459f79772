import { findRecord, readText, type SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { AppEventEmitter, type InAppNotification } from '@/lib/appEvents';
import { E2E_MESSAGE_TYPE, isUnreadable } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { getRoomAvatar, getRoomTitle, getSenderName } from '@/lib/rooms';
import { store } from '@/store';

import { isCurrent, type ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import type { MessagePayload } from './types';

/** Names the room as the app does, and never shows the cipher of an encrypted message. */
async function complete(
  context: ServerContext,
  notification: InAppNotification,
): Promise<Partial<InAppNotification>> {
  const { rid, message, sender } = notification.payload;
  const room = rid && (await findRecord(context.database.get<SubscriptionRecord>('subscriptions'), rid));
  if (!room) return {};
  const { settings, login } = store.getState();
  const named = { title: getRoomTitle(room, settings, login.user.username), avatar: getRoomAvatar(room) };
  if (message?.t !== E2E_MESSAGE_TYPE) return named;

  const [decrypted] = await getEncryption(context).decryptMessages([{ ...message, rid } as MessagePayload]);
  const text = isUnreadable(decrypted!) ? i18n.t('Encrypted_message') : decrypted!.msg!;
  const isDirect = room.t === 'd' || !sender;
  return { ...named, text: isDirect ? text : `${getSenderName(sender, settings)}: ${text}` };
}

/** Tells the app of a message that came while it is open. */
export async function announce(context: ServerContext, notification: InAppNotification) {
  const completed = await complete(context, notification).catch(logError);
  if (isCurrent(context))
    AppEventEmitter.emit('NotificationInApp', {
      ...notification,
      text: readText(notification.text) ?? '',
      ...completed,
    });
}
