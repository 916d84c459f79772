import { saveBatch } from '@/database';
import { logError } from '@/lib/log';

import type { ServerContext } from '../context';
import { getSubscriptionByRoomId } from '../rooms/lookups';
import { getNews } from './MessageNews';

/** Marks a room as read, here once the server has done so. Never fails. */
export async function readMessages(context: ServerContext, rid: string): Promise<void> {
  try {
    const room = await getSubscriptionByRoomId(context, rid);
    if (!room) return;
    // By the server's clock, which dates the messages too.
    const { latest } = getNews(context);
    await context.client.post('subscriptions.read', { rid });
    await saveBatch(context.database, () => [
      room.prepareUpdate((row) => {
        Object.assign(row, { open: true, alert: false, unread: 0, userMentions: 0, groupMentions: 0 });
        if (latest) row.ls = new Date(Math.max(latest, row.ls?.getTime() ?? 0));
      }),
    ]);
  } catch (error) {
    logError(error);
  }
}
