import { findRecord, type SubscriptionRecord } from '@/database';
import { Failure } from '@/platform/failure';

import type { ServerContext } from '../context';
import type { MessagePayload } from './types';

/**
 * Answers the messages in the same order, readable where this device holds the key of their room. It holds none yet, so
 * that encrypted ones stay as they came.
 */
export const decryptMessages = async (
  _context: ServerContext,
  messages: MessagePayload[],
): Promise<MessagePayload[]> => messages;

/** Answers the message as its room wants it sent. Fails for an encrypted room whose key this device doesn't hold. */
export async function encryptMessage<M extends { rid: string; msg: string }>(
  { database }: ServerContext,
  message: M,
): Promise<M & { t?: string; e2e?: string }> {
  const room = await findRecord(database.get<SubscriptionRecord>('subscriptions'), message.rid);
  if (room?.encrypted) throw new Failure('error-not-allowed');
  return message;
}
