import { Q, type Query } from '@nozbe/watermelondb';

import type { MessageRecord, ServerDatabase, ThreadMessageRecord } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';

/** Which stored messages a room screen shows. */
export type Shown = {
  rid: string;
  /** Shows this thread in place of the room. */
  tmid?: string;
  /** Types of system messages that are left out. */
  hiddenTypes: string[];
  /** Replies in threads stand among the messages of the room too. One that could not be sent does so anyway: it would seem sent. */
  withReplies: boolean;
};

export type ListedMessage = MessageRecord | ThreadMessageRecord;

function conditions({ rid, tmid, hiddenTypes, withReplies }: Shown): Q.Clause[] {
  // A server may not look whether a reply names a thread of its own room.
  const clauses: Q.Clause[] = tmid
    ? [Q.where('rid', tmid), Q.where('subscription_id', rid)]
    : [Q.where('rid', rid)];
  // Left out by the query, a long run of them does not look like the end of the history.
  if (hiddenTypes.length) clauses.push(Q.or(Q.where('t', null), Q.where('t', Q.notIn(hiddenTypes))));
  if (!tmid && !withReplies) {
    const isUnsent = Q.where('status', MessageStatus.ERROR);
    clauses.push(Q.or(Q.where('tmid', null), Q.where('tshow', true), isUnsent));
  }
  return clauses;
}

/** The same of a single message, of those that people write. */
export function isShown(row: ListedMessage, { rid, tmid, withReplies }: Shown): boolean {
  if (row.subscription.id !== rid) return false;
  if (!('tmid' in row)) return row.rid === tmid;
  return !tmid && (withReplies || !row.tmid || Boolean(row.tshow) || row.status === MessageStatus.ERROR);
}

const collection = (database: ServerDatabase, { tmid }: Shown) =>
  database.get(tmid ? 'thread_messages' : 'messages');

/** The times between which messages are shown, both included. Without an end it goes on with what arrives. */
export type Range = { from: number; to?: number };

/** From the oldest to the newest. */
export const messagesBetween = (
  database: ServerDatabase,
  shown: Shown,
  { from, to }: Range,
): Query<ListedMessage> =>
  collection(database, shown).query(
    ...conditions(shown),
    Q.where('ts', Q.gte(from)),
    // Those of one moment differ by fractions.
    ...(to === undefined ? [] : [Q.where('ts', Q.lt(to + 1))]),
    Q.sortBy('ts', Q.asc),
  );

/** The time of the message that is `count` older than this time; the beginning of time when there are not as many. */
export async function findOlderEdge(database: ServerDatabase, shown: Shown, before: number, count: number) {
  const rows = await collection(database, shown)
    .query(...conditions(shown), Q.where('ts', Q.lt(before)), Q.sortBy('ts', Q.desc), Q.take(count))
    .fetch();
  return rows.length < count ? 0 : rows.at(-1)!.ts.getTime();
}

/** The time of the message that is `count` newer; none when there are not as many. */
export async function findNewerEdge(database: ServerDatabase, shown: Shown, after: number, count: number) {
  const rows = await collection(database, shown)
    .query(...conditions(shown), Q.where('ts', Q.gt(after)), Q.sortBy('ts', Q.asc), Q.take(count))
    .fetch();
  return rows.length < count ? undefined : rows.at(-1)!.ts.getTime();
}
