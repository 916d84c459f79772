import { E2E_MESSAGE_TYPE } from '@/lib/e2e';

import type { ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { isEncryptedNow } from '../rooms/heardNow';
import { getMessageById, getThreadMessageById } from './lookups';
import { storeMessages } from './storeMessages';

type Edited = { id: string; rid: string; msg: string };

/**
 * Encrypts the new text where the room wants it. A message stays what it was, clear or encrypted: the room's encryption may
 * have been switched since, and with a text of the other kind nobody could read it any more.
 */
async function encrypt(context: ServerContext, edited: Edited) {
  const stored =
    (await getMessageById(context, edited.id)) ?? (await getThreadMessageById(context, edited.id));
  const wasSecret = stored?.t === E2E_MESSAGE_TYPE;
  const isSecret = wasSecret || (await isEncryptedNow(context, edited.rid, true));
  if (stored && isSecret !== wasSecret)
    throw new Error("The room's encryption has been switched since the message");
  return getEncryption(context).encryptMessage(isSecret ? { ...edited, t: E2E_MESSAGE_TYPE } : edited);
}

/** Gives a sent message another text. Fails when the server refuses. */
export async function editMessage(context: ServerContext, edited: Edited): Promise<void> {
  const { message } = await context.client.editMessage(edited, (each) => encrypt(context, each));
  if (message) await storeMessages(context, edited.rid, { update: [message] });
}
