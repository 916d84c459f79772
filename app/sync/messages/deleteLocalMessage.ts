import { MessageStatus } from '@/lib/messageStatus';

import type { ServerContext } from '../context';
import { getMessageById, getThreadById, getThreadMessageById } from './lookups';

/**
 * Removes a message that has failed, and takes it back from its thread. Answers whether it did: what is being sent again by
 * now, perhaps in another page, stays.
 */
export const deleteLocalMessage = (
  context: ServerContext,
  { id }: { id: string },
  shownThread?: string,
): Promise<boolean> =>
  context.database.write(async () => {
    const { database } = context;
    const message = await getMessageById(context, id);
    const reply = await getThreadMessageById(context, id);
    if ((message ?? reply)?.status !== MessageStatus.ERROR) return false;
    const tmid = message?.tmid ?? reply?.rid ?? shownThread;
    const head = await getMessageById(context, tmid);
    const thread = await getThreadById(context, tmid);
    const writtenAt = (message ?? reply)?._updatedAt;
    // What the server has said of the thread since does not count this reply.
    const isCounted = !!head?.tcount && !!writtenAt && head._updatedAt <= writtenAt;
    const isLast = isCounted && head.tcount === 1;
    await database.batch(
      [
        message?.prepareDestroyPermanently(),
        reply?.prepareDestroyPermanently(),
        isCounted &&
          head.prepareUpdate((row) => {
            row.tcount = isLast ? null : row.tcount! - 1;
            if (isLast) row.tlm = null;
          }),
        isLast && thread?.prepareDestroyPermanently(),
      ].filter(Boolean) as never,
    );
    return true;
  });
