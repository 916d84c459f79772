import type { ServerContext } from '../context';
import { encryptMessage } from '../rooms/encryption';
import { storeMessages } from './storeMessages';

type Edited = { id: string; rid: string; msg: string };

/** Gives a sent message another text. Fails when the server refuses. */
export async function editMessage(context: ServerContext, edited: Edited): Promise<void> {
  const { message } = await context.client.editMessage(edited, (each) => encryptMessage(context, each));
  if (message) await storeMessages(context, edited.rid, { update: [message] });
}
