import { E2E_MESSAGE_TYPE } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { MessageStatus } from '@/lib/messageStatus';
import { pause } from '@/lib/pause';
import { randomString } from '@/lib/randomString';

import type { ServerContext } from '../context';
import { getSubscriptionByRoomId } from '../rooms/lookups';
import { deliver, deliverStored, holdMessage, type InTurn } from './deliver';
import { getOwnParts } from './draftParts';
import { endNote, noteInstantly } from './instantNotes';
import {
  findRows,
  findTimeForNew,
  kindIn,
  type NewMessage,
  type Outgoing,
  type ShowNow,
  storeOutgoing,
} from './outgoing';
import { awaitUnfinished, isLetInNext, nameOf } from './unfinished';

/** Another page may be at what was written before, and itself wait for this one. */
const LONGEST_WAIT = 3000;

/**
 * Shows a message at once and sends it; answers whether the server took it. Fails only when it could not be stored, and
 * then it was not sent; one that can't be sent is kept, marked as failed. With `whenDue` it may wait for its turn among others.
 */
export function sendMessage(
  context: ServerContext,
  { rid, msg, tmid, tshow, endsDraft = false, isSecret }: NewMessage,
  showNow?: ShowNow,
  whenDue?: InTurn,
): Promise<boolean> {
  const message: Outgoing = {
    _id: randomString(17),
    rid,
    msg,
    // Told by what is in memory, since the note can't wait for the database.
    ...((isSecret || context.database.recall('subscriptions', rid)?.encrypted) && { t: E2E_MESSAGE_TYPE }),
    ...(tmid && { tmid, tshow: !!tshow }),
  };
  return holdMessage(context, message._id, async () => {
    const draft = endsDraft ? getOwnParts(context).get(rid) : undefined;
    const writing = { draft, writtenAt: Date.now() };
    noteInstantly(context, nameOf(message), { ...message, ...writing });
    // Should this fail, the text goes back to its field.
    const stored = await storeOutgoing(context, message, writing, showNow).finally(() =>
      endNote(context, nameOf(message)),
    );
    if (!(await isLetInNext(context, rid))) return false;
    // What was written before it goes first.
    await Promise.race([awaitUnfinished(context, rid), pause(LONGEST_WAIT)]);
    return deliver(context, stored, { whenDue });
  });
}

/** Has a failed message wait again, below what was written since. Answers its rows; none when it has not failed. */
const takeUp = (context: ServerContext, id: string) =>
  context.database.write(async () => {
    const rows = (await findRows(context, id)).filter(({ status }) => status === MessageStatus.ERROR);
    if (!rows[0]) return [];
    const rid = rows[0].subscription.id!;
    const ts = await findTimeForNew(context, rid);
    const kind = kindIn(await getSubscriptionByRoomId(context, rid));
    await context.database.batch(
      rows.map((row) =>
        row.prepareUpdate(() => Object.assign(row, { ts, status: MessageStatus.TEMP, ...kind })),
      ),
    );
    return rows;
  });

/** Sends a failed message again, under the same id and into the same thread, and answers whether it failed no more. Never fails. */
export async function resendMessage(
  context: ServerContext,
  { id }: { id: string },
  shownThread?: string,
): Promise<boolean> {
  try {
    return await holdMessage(context, id, async () =>
      deliverStored(context, await takeUp(context, id), shownThread),
    );
  } catch (error) {
    logError(error);
    return false;
  }
}
