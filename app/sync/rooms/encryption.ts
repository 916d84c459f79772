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
