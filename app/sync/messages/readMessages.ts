import { saveBatch, type SubscriptionRecord } from '@/database';
import { logError } from '@/lib/log';
import { refusalStatus } from '@/platform/refusal';
import { store } from '@/store';
import { isOnline } from '@/store/selectors';

import { isCurrent, type ServerContext } from '../context';
import { getSubscriptionByRoomId } from '../rooms/lookups';
import { getNews } from './MessageNews';

export const TIMINGS = { retryAfter: 10_000 };

/** Changes with what there is to read, also when the user marks something as unread. */
const findState = ({ lastMessage, ls }: SubscriptionRecord) => [lastMessage?._id, ls?.getTime()].join();

const isFinal = (error: unknown) => {
  const status = refusalStatus(error) ?? 500;
  return status < 500 && status !== 429;
};

/** Marks a room as read, here once the server has done so: later, if that can't be now. Never fails. */
export async function readMessages(context: ServerContext, rid: string): Promise<void> {
  let room: SubscriptionRecord | null = null;
  let state = '';
  try {
    room = await getSubscriptionByRoomId(context, rid);
    if (!room) return;
    state = findState(room);
    // By the server's clock, which dates the messages too.
    const { latest } = getNews(context);
    await context.client.post('subscriptions.read', { rid });
    await saveBatch(context.database, () => [
      room!.prepareUpdate((row) => {
        Object.assign(row, { open: true, alert: false, unread: 0, userMentions: 0, groupMentions: 0 });
        if (latest) row.ls = new Date(Math.max(latest, row.ls?.getTime() ?? 0));
      }),
    ]);
  } catch (error) {
    logError(error);
    if (room && !isFinal(error)) readLater(context, room, state);
  }
}

/** The user may have left the room by then, so it must still be as it was. */
function readLater(context: ServerContext, room: SubscriptionRecord, state: string) {
  setTimeout(() => {
    if (!isCurrent(context)) return;
    const now = store.getState();
    // Only a list that is up to date tells what has come meanwhile.
    if (!isOnline(now) || now.rooms.isFetching || now.rooms.failure) readLater(context, room, state);
    else if (findState(room) === state) void readMessages(context, room.id);
  }, TIMINGS.retryAfter);
}
