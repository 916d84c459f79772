import { getSenderName } from '@/lib/rooms';
import { id, list, type Read, record, time } from '@/lib/shapes';
import { Refusal } from '@/platform/refusal';
import type { Transport } from '../types';
import { checked, readAccount } from './shapes';
import type { Account, ServerMessage, Success } from './types';

type NewMessage = { _id: string; rid: string; msg: string; tmid?: string; tshow?: boolean };

/** Further messages wait for the one before. Long enough for a bad line, it ends before nobody believes in it any more. */
const SENDING_LIMIT = 20_000;

/** Sent twice under the same id, it is still one message. An answer that doesn't say that it was taken must not pass for that. */
export async function sendMessage(transport: Transport, message: NewMessage) {
  const reply = await transport.postText<Success & { message?: ServerMessage }>(
    'chat.sendMessage',
    { message },
    SENDING_LIMIT,
  );
  if (reply?.success !== true) throw new Refusal({ status: 200, data: reply });
  return reply;
}

type EditedMessage = { id: string; msg: string; rid: string };

/** `encrypt` answers the message as its room wants it sent: unchanged, or encrypted. */
export const editMessage = async (
  transport: Transport,
  message: EditedMessage,
  encrypt: (message: EditedMessage) => Promise<{ msg: string; rid: string }>,
) => {
  const { rid, msg } = await encrypt(message);
  return transport.postText<Success & { message?: ServerMessage }>('chat.update', {
    roomId: rid,
    msgId: message.id,
    text: msg,
  });
};

export const deleteMessage = (transport: Transport, msgId: string, roomId: string) =>
  transport.post<Success>('chat.delete', { msgId, roomId });

/** The server adds the user's reaction, or takes it back. */
export const setReaction = (transport: Transport, emoji: string, messageId: string) =>
  transport.post<Success>('chat.react', { emoji, messageId });

/** `starred` is how it is now. */
export const toggleStarMessage = (transport: Transport, messageId: string, starred: boolean) =>
  transport.post<Success>(starred ? 'chat.unStarMessage' : 'chat.starMessage', { messageId });

/** `pinned` is how it is now. */
export const togglePinMessage = (transport: Transport, messageId: string, pinned: boolean) =>
  transport.post<Success>(pinned ? 'chat.unPinMessage' : 'chat.pinMessage', { messageId });

export const reportMessage = (
  transport: Transport,
  messageId: string,
  description = 'Message reported by user',
) => transport.post<Success>('chat.reportMessage', { messageId, description });

/** Everything from this message on counts as unread again. */
export const markAsUnread = (transport: Transport, { messageId }: { messageId: string }) =>
  transport.post<Success>('subscriptions.unread', { firstUnreadMessage: { _id: messageId } });

export const getSingleMessage = (transport: Transport, msgId: string) =>
  transport.get<Success & { message: ServerMessage }>('chat.getMessage', { msgId });

type ReadReceipt = { _id: string; ts: string; user: Account };

const readReceipts = list(
  record<ReadReceipt>({ _id: id, ts: time as Read<string>, user: readAccount }, ['_id', 'ts', 'user']),
);

export const getReadReceipts = (transport: Transport, messageId: string) =>
  transport
    .get<Success & { receipts: ReadReceipt[] }>('chat.getMessageReadReceipts', { messageId })
    .then(checked({ receipts: readReceipts }));

export const emitTyping = (transport: Transport, rid: string, typing = true) => {
  const { environment } = transport;
  const name = getSenderName(environment.user(), environment.settings());
  return transport.methodCall<unknown>('stream-notify-room', `${rid}/typing`, name, typing);
};
