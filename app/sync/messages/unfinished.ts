import { Q } from '@nozbe/watermelondb';

import { logError } from '@/lib/log';
import { MessageStatus } from '@/lib/messageStatus';
import { oneFor } from '@/lib/oneFor';
import { runInOnePage } from '@/platform/onePage';

import type { ServerContext } from '../context';
import { atWork, deliverStored } from './deliver';
import { findRows, type Outgoing, type Row, setStatus, storeOutgoing, type Writing } from './outgoing';
import { endNote, findUnstored } from './unstored';

const UNSTORED = 'message-';
/** Under which a message is noted until it is stored. */
export const nameOf = ({ _id }: Outgoing) => UNSTORED + _id;

/** Stores what a page that ended had no time for. */
async function storeUnstored(context: ServerContext) {
  const find = (beginning = UNSTORED) =>
    findUnstored<Outgoing & Writing>(context, beginning).filter(({ _id }) => !atWork.has(_id));
  const store = ({ endsDraft, writtenAt, ...message }: ReturnType<typeof find>[number]) =>
    runInOnePage(message._id, async () => {
      // Its own page may have been at it until now, or have ended just after.
      if (!find(nameOf(message)).length) return;
      const isStored = (await findRows(context, message._id)).length > 0;
      if (!isStored) await storeOutgoing(context, message, { endsDraft, writtenAt });
      endNote(context, nameOf(message));
    });
  await Promise.all(find().map(store));
}

/** As long as it may take to load a page anew. What was written before may not be meant any more. */
const GOES_ON_WITHIN = 60_000;

const isRecent = ({ _updatedAt }: Row) => Date.now() - Number(_updatedAt) < GOES_ON_WITHIN;

/** Finds what was being sent when the app, or another page of it, ended. */
async function findUnfinished(context: ServerContext): Promise<Row[]> {
  await storeUnstored(context).catch(logError);
  const waiting = await Promise.all(
    (['messages', 'thread_messages'] as const).map((table) =>
      context.database.get(table).query(Q.where('status', MessageStatus.TEMP), Q.sortBy('ts', Q.asc)).fetch(),
    ),
  );
  const abandoned = waiting.flat().filter(({ id }) => !atWork.has(id));
  return [...new Map(abandoned.map((row) => [row.id, row])).values()];
}

/** Another page that is still at a message, such as the share window, is waited for: it has an end then. */
const finish = (context: ServerContext, { id }: Row, goesOn: boolean) =>
  runInOnePage(id, async () => {
    if (!goesOn) return setStatus(context, id, MessageStatus.TEMP, MessageStatus.ERROR);
    const rows = await findRows(context, id);
    return deliverStored(
      context,
      rows.filter(({ status }) => status === MessageStatus.TEMP),
    );
  }).catch(logError);

type Resumption = {
  /** What the start has found, until the server can be reached. */
  found?: Promise<Row[]>;
  resending?: Promise<{ rid?: string | null; isDone: Promise<unknown> }[]>;
};
const getResumption = oneFor((_: ServerContext): Resumption => ({}));

/** To be called as a server is opened, before anything is sent there. What may go on by itself is given time for it. */
export async function failUnfinished(context: ServerContext): Promise<void> {
  const resumption = getResumption(context);
  const found = findUnfinished(context);
  resumption.found = found;
  const fail = (row: Row) => finish(context, row, false);
  const rows = await found;
  const recent = rows.filter(isRecent);
  if (recent.length) setTimeout(() => resumption.found === found && recent.forEach(fail), GOES_ON_WITHIN);
  await Promise.all(rows.filter((row) => !recent.includes(row)).map(fail));
}

/** To be called whenever the server can be reached again: goes on with what was written just before a page ended. */
export function sendUnfinished(context: ServerContext) {
  const resumption = getResumption(context);
  const finding = resumption.found ?? findUnfinished(context);
  resumption.found = undefined;
  resumption.resending = finding.then((rows) =>
    rows.map((row) => ({ rid: row.subscription.id, isDone: finish(context, row, isRecent(row)) })),
  );
  resumption.resending.catch(logError);
}

/** Ends when that of a room has gone. */
export async function awaitUnfinished(context: ServerContext, room: string) {
  const all = await getResumption(context).resending?.catch(() => []);
  await Promise.all((all ?? []).filter(({ rid }) => rid === room).map(({ isDone }) => isDone));
}
