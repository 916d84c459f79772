import { Q } from '@nozbe/watermelondb';

import type { SubscriptionRecord } from '@/database';
import { isFinal } from '@/lib/askAgain';
import { logError } from '@/lib/log';
import { MessageStatus } from '@/lib/messageStatus';
import { oneFor } from '@/lib/oneFor';
import { store } from '@/store';
import { getUserSelector, isOnline, isRoomInFront } from '@/store/selectors';

import { isCurrent, type ServerContext } from '../context';
import { changeWhenAgreed } from '../rooms/changeField';
import { getSubscriptionByRoomId } from '../rooms/lookups';
import { MESSAGE_TYPE_ANY_LOAD } from './markers';
import { getNews } from './MessageNews';

export const TIMINGS = { retryAfter: 10_000 };

/** What waits to be marked as read, by room. */
const getTimers = oneFor((_: ServerContext) => new Map<string, ReturnType<typeof setTimeout>>());

/** Changes with what there is to read, also when the user marks something as unread, and with who reads. */
const findState = ({ lastMessage, ls }: SubscriptionRecord) =>
  [lastMessage?._id, ls?.getTime(), getUserSelector(store.getState()).id].join();

/** Marks a room as read, here once the server has done so: later, if that can't be now. Never fails. */
export async function readMessages(context: ServerContext, rid: string): Promise<void> {
  let room: SubscriptionRecord | null = null;
  let state = '';
  try {
    room = await getSubscriptionByRoomId(context, rid);
    if (!room) return;
    state = findState(room);
    // By the server's clock, which dates the messages too. What stands at the time itself is unread.
    const { latest } = getNews(context);
    const ask = async () => {
      await context.client.post('subscriptions.read', { rid });
      clearTimeout(getTimers(context).get(rid));
    };
    const isStored = await changeWhenAgreed(context, rid, ask, (row) => {
      Object.assign(row, { open: true, alert: false, unread: 0, userMentions: 0, groupMentions: 0 });
      if (latest) row.ls = new Date(Math.max(latest + 1, row.ls?.getTime() ?? 0));
    });
    if (!isStored) readLater(context, room, state);
  } catch (error) {
    logError(error);
    if (room && !isFinal(error)) readLater(context, room, state);
  }
}

/** Whether all that the room counts as unread is stored: else the user saw only a part of it. */
async function isAllStored({ database }: ServerContext, { id, ls, unread }: SubscriptionRecord) {
  const count = await database
    .get('messages')
    .query(
      Q.where('rid', id),
      Q.where('ts', Q.gte(ls?.getTime() ?? 0)),
      Q.where('status', MessageStatus.SENT),
      Q.or(Q.where('t', null), Q.where('t', Q.notIn(MESSAGE_TYPE_ANY_LOAD))),
    )
    .fetchCount();
  return count >= Math.max(unread, 1);
}

/**
 * Notes that the user sees what is stored of a room. Should the server be out of reach until they leave, it is marked as
 * read once that can be. Never fails.
 */
export async function noteSeen(context: ServerContext, rid: string): Promise<void> {
  try {
    const room = await getSubscriptionByRoomId(context, rid);
    if (!room || !(room.alert || room.unread)) return;
    const state = findState(room);
    if (await isAllStored(context, room)) readLater(context, room, state);
  } catch (error) {
    logError(error);
  }
}

/** The user may have left the room by then, so it must still be as it was. */
function readLater(context: ServerContext, room: SubscriptionRecord, state: string) {
  const timers = getTimers(context);
  clearTimeout(timers.get(room.id));
  const timer = setTimeout(() => {
    if (!isCurrent(context)) return;
    const now = store.getState();
    // Only a list that is up to date tells what has come meanwhile.
    if (!isOnline(now) || now.rooms.isFetching || now.rooms.failure) readLater(context, room, state);
    else if (findState(room) === state) void readMessages(context, room.id);
    // What came since is seen too where the user still looks at it.
    else if (isRoomInFront(now, room.id)) void noteSeen(context, room.id);
  }, TIMINGS.retryAfter);
  timers.set(room.id, timer);
}
