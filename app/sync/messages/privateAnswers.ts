/*
 * Stores and removes messages that exist on this device alone. A message gets a random id that is
 * also its author's id, and by that equality such rows are told from others later. An answer in a
 * thread has a second row under the same id, so removing looks for all copies of that id.
 */
import { assignFields, prepareCreate, saveBatch } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';
import { randomString } from '@/lib/randomString';
import { id } from '@/lib/shapes';

import type { ServerContext } from '../context';
import { findCopies } from './messageTables';
import { findTimeForNew } from './outgoing';

// What an app says to this user alone. The server keeps none of it, and knows no such message when asked for one.

const BOT_NAME = 'zentrel.cat';

export type PrivateAnswer = { rid: string; tmid?: string; msg?: string; blocks?: unknown[] };

/** The author's id is the message's own. */
export const isPrivateAnswer = (message: { id: string; u?: { _id?: string } }) =>
  message.u?._id === message.id;

export async function storePrivateAnswer(context: ServerContext, { rid, tmid, msg, blocks }: PrivateAnswer) {
  if (!id(rid)) return;
  const { database } = context;
  const _id = randomString(17);
  // One millisecond after the newest message of the room at least, so it stands at the bottom.
  const ts = await findTimeForNew(context, rid);
  const u = { _id, username: BOT_NAME };
  // `preparePlaces` moves only rows whose status is above `SENT`, so this one keeps its time.
  const fields = { msg, blocks, ts, _updatedAt: ts, status: MessageStatus.SENT, u };
  const thread = id(tmid);
  await saveBatch(database, () => [
    prepareCreate(database.get('messages'), _id, (row) => {
      row.subscription.id = rid;
      assignFields(row, { ...fields, tmid: thread });
    }),
    !!thread &&
      prepareCreate(database.get('thread_messages'), _id, (row) => {
        assignFields(row, fields);
        row.subscription.id = rid;
        // In this table `rid` holds the thread's id; the room is in `subscription`.
        row.rid = thread;
      }),
  ]);
}

export async function removePrivateAnswer(context: ServerContext, answer: { id: string }) {
  const copies = await findCopies(context, [answer.id]);
  await saveBatch(context.database, () => copies.map((row) => row.prepareDestroyPermanently()));
}
