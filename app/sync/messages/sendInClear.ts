import type { TextKey } from '@/i18n';
import { E2E_MESSAGE_TYPE, tellsEncryption } from '@/lib/e2e';
import { MessageStatus } from '@/lib/messageStatus';

import type { ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { askRoom, getSubscriptionByRoomId } from '../rooms/lookups';
import { findRows, type Row } from './outgoing';
import { resendMessage } from './sendMessage';

/** Why a failed message can't be encrypted, where it has to be, and whether its room would take it in clear by now. */
export async function findSecrecy(
  context: ServerContext,
  { t, subscription }: Pick<Row, 't' | 'subscription'>,
): Promise<{ obstacle?: TextKey; isRoomFree: boolean }> {
  const rid = subscription.id!;
  const isRoomEncrypted = tellsEncryption((await getSubscriptionByRoomId(context, rid)) ?? {});
  const isRoomFree = isRoomEncrypted === false;
  if (t !== E2E_MESSAGE_TYPE && !isRoomEncrypted) return { isRoomFree };
  return { obstacle: await getEncryption(context).findObstacle(rid), isRoomFree };
}

/**
 * Sends a failed message in clear that was written in secret: to be called only when its author wants that and knows what it
 * means, since nothing else takes a text's secrecy away. Fails where the server can't be asked about the room, and answers
 * whether the message failed no more.
 */
export async function sendInClear(
  context: ServerContext,
  { id }: { id: string },
  shownThread?: string,
): Promise<boolean> {
  const [stored] = await findRows(context, id);
  if (!stored) return true;
  // It may be encrypted again, and this device not have heard of it. Then the text goes there in secret, or not at all.
  const { room } = await askRoom(context, stored.subscription.id!);
  if (!room.encrypted) {
    await context.database.write(async () => {
      const failed = (await findRows(context, id)).filter(({ status }) => status === MessageStatus.ERROR);
      await context.database.batch(
        failed.map((row) => row.prepareUpdate(() => Object.assign(row, { t: null, e2e: null }))),
      );
    });
  }
  return resendMessage(context, { id }, shownThread);
}
