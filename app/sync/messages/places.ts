import { type Model, Q } from '@nozbe/watermelondb';

import type { MessageRecord } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';

import type { ServerContext } from '../context';
import type { Time } from '../syncTime';
import type { MessagePayload } from './types';

type Unsent = { id: string; ts: number; isWaiting: boolean };

/**
 * Messages stand by their times, and the server gives each its own when it arrives. So that none changes its place before
 * the reader's eyes, those that it doesn't have yet move their times along: one that waits stays below all that has
 * arrived, and each of the user's own where it was written between the others. Answers the times of all, in their order.
 */
export function keepPlaces(unsent: Unsent[], arrived: Map<string, number>): number[] {
  const newest = Math.max(...arrived.values());
  let last = -Infinity;
  const times = unsent.map(({ id, ts, isWaiting }) => {
    const time = arrived.get(id) ?? Math.max(ts, last + 1, isWaiting ? newest + 1 : 0);
    last = Math.max(last, time);
    return time;
  });
  // Where the device's clock is fast, what failed would otherwise sink below what was sent after it.
  for (let index = times.length - 2; index >= 0; index--) {
    if (!arrived.has(unsent[index]!.id)) times[index] = Math.min(times[index]!, times[index + 1]! - 1);
  }
  return times;
}

/** Makes room for messages that are about to be stored. */
export async function preparePlaces(
  { database }: ServerContext,
  rid: string,
  arriving: MessagePayload[],
): Promise<() => Model[]> {
  if (!arriving.length) return () => [];
  // By their status alone: an index finds these, whatever the length of the history.
  const all = await database
    .get('messages')
    .query(Q.where('status', Q.gt(MessageStatus.SENT)))
    .fetch();
  const unsent = all.filter(({ subscription }) => subscription.id === rid).sort((a, b) => +a.ts - +b.ts);
  const arrived = new Map(arriving.map(({ _id, ts }) => [_id, new Date(ts as Time).getTime()]));
  const times = keepPlaces(
    unsent.map(({ id, ts, status }) => ({ id, ts: +ts, isWaiting: status === MessageStatus.TEMP })),
    arrived,
  );
  const moved = new Map(
    unsent.flatMap(({ id, ts }, index) =>
      arrived.has(id) || times[index] === +ts ? [] : [[id, new Date(times[index]!)]],
    ),
  );
  if (!moved.size) return () => [];
  const replies = await database
    .get('thread_messages')
    .query(Q.where('id', Q.oneOf([...moved.keys()])))
    .fetch();
  return () =>
    [...unsent.filter(({ id }) => moved.has(id)), ...replies].map((row) =>
      (row as MessageRecord).prepareUpdate(() => void (row.ts = moved.get(row.id)!)),
    );
}
