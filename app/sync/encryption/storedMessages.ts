/*
 * Finds rows whose text is still cipher, hands them to a decrypt function that the caller
 * supplies, and writes the clear text back in one batch. Messages and the last messages of rooms
 * take the same path: query and decrypt before the write, then query again inside it and match the
 * results to rows by their cipher, not by id. What stays unreadable is left as it was, so a later
 * call finds it again.
 */
import { Q } from '@nozbe/watermelondb';

import type { Attachment, LastMessage, MessageRecord } from '@/database';
import { E2E_MESSAGE_TYPE, E2E_STATUS, isUnreadable } from '@/lib/e2e';

import type { ServerContext } from '../context';
import { type Stored, TABLES } from '../messages/messageTables';
import type { MessagePayload } from '../messages/types';
import { quotesMissing } from './quotes';

/**
 * A row without any e2e value counts as unread too, not just a pending one. Without rids the
 * search covers the rooms of the whole database; the tables name their room in different columns,
 * hence the pair.
 */
async function findUnread({ database }: ServerContext, rids?: string[]): Promise<Stored[]> {
  const rows = await Promise.all(
    TABLES.map(([table, column]) =>
      database
        .get(table)
        .query(
          Q.where('t', E2E_MESSAGE_TYPE),
          Q.or(Q.where('e2e', null), Q.where('e2e', E2E_STATUS.PENDING)),
          ...(rids ? [Q.where(column, Q.oneOf(rids))] : []),
        )
        .fetch(),
    ),
  );
  return rows.flat();
}

/** Replies tell what their thread is called, which nobody could know while its first message was cipher. */
const findUnnamedReplies = ({ database }: ServerContext, threads: string[]) =>
  database
    .get('messages')
    .query(Q.where('tmid', Q.oneOf(threads)), Q.where('tmsg', null))
    .fetch();

type Decrypt = (messages: MessagePayload[]) => Promise<MessagePayload[]>;

/** Puts the clear text into the rows of messages that were stored as cipher. Answers which of them quote what is not at hand. */
export async function decryptStoredMessages(
  context: ServerContext,
  decrypt: Decrypt,
  rids?: string[],
): Promise<string[]> {
  const rows = await findUnread(context, rids);
  const messages = await decrypt(
    rows.map(({ id, subscription, t, msg, attachments, ts, u }) => ({
      _id: id,
      rid: subscription.id!,
      t: t!,
      msg: msg ?? '',
      attachments,
      ts,
      u,
    })),
  );
  // Relies on decrypt answering in the order it was asked, since the index leads back to the row.
  // The key must come from that row: the message itself carries clear text by now.
  const read = new Map(
    messages.flatMap((message, index) => (isUnreadable(message) ? [] : [[rows[index]!.msg!, message]])),
  );
  if (!read.size) return [];

  await context.database.write(async () => {
    // Some may have changed or gone meanwhile. No cipher is like another, so that each finds its text.
    const present = (await findUnread(context, rids)).filter(({ msg }) => read.has(msg!));
    // Only rows with tlm, which begin a thread, give a title: id to clear text.
    const titles = new Map(present.filter(({ tlm }) => tlm).map(({ id, msg }) => [id, read.get(msg!)!.msg!]));
    // Keyed by row, because a reply may be decrypted and get its thread's title in the same batch.
    // WatermelonDB refuses a second prepareUpdate on a record whose first is still pending, so
    // both changes are merged into one.
    const changes = new Map<Stored, Partial<MessageRecord>>(
      present.map((row) => {
        const { msg, attachments } = read.get(row.msg!)!;
        return [row, { msg, attachments: attachments as Attachment[], e2e: E2E_STATUS.DONE }];
      }),
    );
    for (const reply of titles.size ? await findUnnamedReplies(context, [...titles.keys()]) : []) {
      changes.set(reply, { ...changes.get(reply), tmsg: titles.get(reply.tmid!) });
    }
    await context.database.batch(
      [...changes].map(([row, fields]) =>
        (row as MessageRecord).prepareUpdate(() => Object.assign(row, fields)),
      ),
    );
  });
  return [...read.values()].filter(quotesMissing).map(({ _id }) => _id);
}

/** The same for the last messages that the list of rooms shows. */
export async function decryptStoredRooms({ database }: ServerContext, decrypt: Decrypt, rids?: string[]) {
  const findUnreadRooms = async () => {
    const rooms = await database
      .get('subscriptions')
      .query(Q.where('e2e_key_id', Q.notEq(null)), ...(rids ? [Q.where('id', Q.oneOf(rids))] : []))
      .fetch();
    // The query only narrows to rooms with a key id; whether the last message is readable is
    // judged on the loaded row.
    return rooms.filter(({ lastMessage }) => lastMessage && isUnreadable(lastMessage));
  };
  const rooms = await findUnreadRooms();
  const messages = await decrypt(rooms.map(({ id, lastMessage }) => ({ ...lastMessage!, rid: id })));
  const read = new Map(
    messages.flatMap((message, index) =>
      isUnreadable(message) ? [] : [[rooms[index]!.lastMessage!.msg, message]],
    ),
  );
  if (!read.size) return;

  await database.write(async () => {
    // A room that got a newer last message meanwhile drops out here, as its cipher is not in the
    // map. So an older text can't overwrite it.
    const present = (await findUnreadRooms()).filter(({ lastMessage }) => read.has(lastMessage!.msg));
    await database.batch(
      present.map((room) =>
        room.prepareUpdate(() => void (room.lastMessage = read.get(room.lastMessage!.msg) as LastMessage)),
      ),
    );
  });
}
