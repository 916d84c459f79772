import { Q } from '@nozbe/watermelondb';

import {
  assignFields,
  type MessageRecord,
  prepareCreate,
  type SubscriptionRecord,
  type ThreadMessageRecord,
} from '@/database';
import { E2E_MESSAGE_TYPE, E2E_STATUS } from '@/lib/e2e';
import { MessageStatus } from '@/lib/messageStatus';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import type { ServerContext } from '../context';
import { changePart } from './draftParts';
import { getMessageById, getThreadById, getThreadMessageById, titleToKeep } from './lookups';
import { getNews } from './MessageNews';

export type NewMessage = {
  rid: string;
  msg: string;
  /** Id of the thread that is answered. */
  tmid?: string;
  /** Shows the answer in the room as well. */
  tshow?: boolean;
  /** It was written in the room's own composer, not in a thread's: no draft is left there then. */
  endsDraft?: boolean;
  /** It was written while the room was encrypted, which it may be no more. */
  isSecret?: boolean;
};

export type Outgoing = Omit<NewMessage, 'endsDraft' | 'isSecret'> & {
  _id: string;
  /** Set where it was written for an encrypted room. */
  t?: typeof E2E_MESSAGE_TYPE;
};

export type Writing = {
  /** The part of the room's draft that it was written from, in the forms that may be stored. */
  draft?: string[];
  writtenAt: number;
};

export type Row = MessageRecord | ThreadMessageRecord;

/** Takes the rows of a new message while they are still being written, which takes longer than a finger notices. */
export type ShowNow = (rows: Row[]) => void;

/** The rows under which a message is stored: its own, and the one in its thread. */
export const findRows = async (context: ServerContext, id: string) =>
  (await Promise.all([getMessageById(context, id), getThreadMessageById(context, id)])).filter(
    (row) => row !== null,
  );

/** Moves a message on, unless the server has delivered it back in the meantime. */
export const setStatus = (context: ServerContext, id: string, from: MessageStatus, to: MessageStatus) =>
  context.database.write(async () => {
    const rows = (await findRows(context, id)).filter(({ status }) => status === from);
    await context.database.batch(rows.map((row) => row.prepareUpdate(() => void (row.status = to))));
    return rows.length > 0;
  });

/** The time, also where the device's clock is behind the server's, as far as what is in memory tells. */
const readTime = (context: ServerContext, rid: string) => {
  const room = context.database.recall('subscriptions', rid);
  return Math.max(Date.now(), getNews(context).latest + 1, Number(room?.roomUpdatedAt ?? 0) + 1);
};

/** A message goes below all that is there. */
export async function findTimeForNew(context: ServerContext, rid: string, now = readTime(context, rid)) {
  const [newest] = await context.database
    .get('messages')
    .query(Q.where('rid', rid), Q.sortBy('ts', Q.desc), Q.take(1))
    .fetch();
  return new Date(Math.max(now, newest ? +newest.ts + 1 : 0));
}

/** A secret message counts as encrypted, though its text is clear here. */
const SECRET = { t: E2E_MESSAGE_TYPE, e2e: E2E_STATUS.DONE } as const;

/** How a message is stored that is written in a room as it is now. */
export const kindIn = (room: SubscriptionRecord | null | undefined): Partial<typeof SECRET> =>
  room?.encrypted ? SECRET : {};

/** Has a message that waits be secret from now on, whatever becomes of its room. */
export const makeSecret = (context: ServerContext, id: string) =>
  context.database.write(async () => {
    const rows = await findRows(context, id);
    await context.database.batch(rows.map((row) => row.prepareUpdate(() => Object.assign(row, SECRET))));
  });

/** The rows of a new message, as far as they can be told by what is in memory. */
function prepareRows(context: ServerContext, written: Outgoing, writtenAt: number, now: number) {
  const { _id, rid, msg, tmid, tshow, t } = written;
  const { database } = context;
  const { id: userId = '1', username, name } = getUserSelector(store.getState());
  const fields = {
    msg,
    ts: new Date(now),
    _updatedAt: new Date(writtenAt),
    status: MessageStatus.TEMP,
    u: { _id: userId, username, name },
    ...(t && SECRET),
  };
  const head = tmid && (database.recall('messages', tmid) ?? database.recall('threads', tmid));

  const message = prepareCreate(database.get('messages'), _id, (row) => {
    row.subscription.id = rid;
    assignFields(row, fields);
    if (tmid) assignFields(row, { tmid, tshow, tmsg: head && titleToKeep(head) });
  });
  const reply = tmid
    ? prepareCreate(database.get('thread_messages'), _id, (row) => {
        assignFields(row, fields);
        row.subscription.id = rid;
        row.rid = tmid;
      })
    : undefined;
  return { message, reply };
}

/** Shows a message at once, with all that a reply changes of its thread. Answers it as it is to be sent. */
export async function storeOutgoing(
  context: ServerContext,
  written: Outgoing,
  { draft = [], writtenAt }: Writing,
  showNow?: ShowNow,
): Promise<Outgoing> {
  const { rid, tmid } = written;
  const { database } = context;
  const now = readTime(context, rid);
  const { message, reply } = prepareRows(context, written, writtenAt, now);
  // The database answers only after the next picture, and much later while it stores what others wrote.
  showNow?.(reply ? [message, reply] : [message]);

  return database.write(async () => {
    const rooms = database.get('subscriptions').query(Q.where('id', rid));
    const [ts, room, [stored], head, thread] = await Promise.all([
      findTimeForNew(context, rid, now),
      database.find('subscriptions', rid),
      // As the file has it: another page may have added to the draft a moment ago.
      rooms.unsafeFetchRaw() as Promise<{ draft_message: string | null }[]>,
      getMessageById(context, tmid),
      getThreadById(context, tmid),
    ]);
    const kind = written.t ? SECRET : kindIn(room);
    const title = head ?? thread;

    await database.batch(
      [
        message.prepareUpdate(() =>
          assignFields(message, { ts, ...kind, ...(title && { tmsg: titleToKeep(title) }) }),
        ),
        reply?.prepareUpdate(() => assignFields(reply, { ts, ...kind })),
        head?.prepareUpdate((row) => {
          row.tlm = ts;
          row.tcount = (row.tcount ?? 0) + 1;
        }),
        head &&
          !thread &&
          prepareCreate(database.get('threads'), head.id, (row) => {
            row.subscription.id = rid;
            const { msg: text, ts: sentAt, u, attachments, blocks, t: type, e2e: state } = head;
            assignFields(row, {
              msg: text,
              ts: sentAt,
              u,
              attachments,
              blocks,
              t: type,
              e2e: state,
              tlm: ts,
            });
            // It names itself there, as in the rows of earlier releases.
            assignFields(row, { tmid: head.id, _updatedAt: new Date(), status: MessageStatus.SENT });
          }),
        stored?.draft_message &&
          room?.prepareUpdate(
            (row) => void (row.draftMessage = changePart(stored.draft_message!, draft, '') || null),
          ),
      ].filter(Boolean) as never,
    );
    return kind.t ? { ...written, t: kind.t } : written;
  });
}
