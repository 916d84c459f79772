import type { ServerContext } from '../context';
import { encryptMessage } from '../rooms/encryption';
import type { MessagePayload } from '../rooms/types';
import { storeMessages } from './storeMessages';

type Edited = { id: string; rid: string; msg: string };

/** Gives a sent message another text. Fails when the server refuses. */
export async function editMessage(context: ServerContext, edited: Edited): Promise<void> {
  const reply = await context.client.editMessage(edited, (message) => encryptMessage(context, message));
  if (!reply.success) throw { status: 200, data: reply };
  const { message } = reply as { message?: MessagePayload };
  if (message) await storeMessages(context, edited.rid, { update: [message] });
}
