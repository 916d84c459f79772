import { E2E_STATUS, isUnreadable } from '@/lib/e2e';

import type { MessagePayload } from '../messages/types';
import { keepQuotes } from './quotes';

type Stored = { t?: string | null; e2e?: unknown; msg?: string | null; attachments?: unknown };

/**
 * What could be read once stays readable, also when the server sends it again after its key was lost. Not so a message that
 * was edited: its text may be another.
 */
export function keepClearText(stored: Stored | undefined, message: MessagePayload): MessagePayload {
  if (!isUnreadable(message)) return keepQuotes(stored, message);
  if (message.editedAt || stored?.e2e !== E2E_STATUS.DONE) return message;
  return keepQuotes(stored, { ...message, msg: stored.msg ?? '', e2e: E2E_STATUS.DONE });
}
