import { Q } from '@nozbe/watermelondb';

import { isCancelled } from '@/lib/cancelled';
import { debounce } from '@/lib/debounce';
import { logError } from '@/lib/log';
import { MessageStatus } from '@/lib/messageStatus';
import { oneFor } from '@/lib/oneFor';
import { pause } from '@/lib/pause';
import { inOrder } from '@/platform/inOrder';
import { runInOnePage } from '@/platform/onePage';

import { isCurrent, type ServerContext } from '../context';
import { untilAnswered } from '../untilAnswered';
import { storeNotedFiles } from '../uploads';
import { askDeleted, beforeThen } from './askDeleted';
import { deliverStored, isAtWork, isLetIn } from './deliver';
import { endNote, findNotes, onNoteElsewhere } from './instantNotes';
import { inTurnByRoom } from './inTurnByRoom';
import { findRows, type Outgoing, type Row, setStatus, storeOutgoing, type Writing } from './outgoing';
import { storeMessages } from './storeMessages';

const NOTES = 'message-';
/** Under which a message is noted until it is stored. */
export const nameOf = ({ _id }: Outgoing) => NOTES + _id;

/** Stores what a page that ended had no time for. */
async function storeNoted(context: ServerContext) {
  const find = (beginning = NOTES) =>
    findNotes<Outgoing & Writing>(context, beginning).filter(({ _id }) => !isAtWork(context, _id));
  const store = ({ draft, writtenAt, ...message }: ReturnType<typeof find>[number]) =>
    runInOnePage(message._id, async () => {
      // Its own page may have been at it until now, or have ended just after.
      if (!find(nameOf(message)).length) return;
      const isStored = (await findRows(context, message._id)).length > 0;
      if (!isStored) await storeOutgoing(context, message, { draft, writtenAt });
      endNote(context, nameOf(message));
    });
  await Promise.all(find().map(store));
}

/**
 * As long as it may take to load a page anew, or to look into another workspace. What was written before may not be meant any
 * more.
 */
const GOES_ON_WITHIN = 60_000;

const isRecent = ({ _updatedAt }: Row) => Date.now() - Number(_updatedAt) < GOES_ON_WITHIN;

/** Finds what was being sent when the app or another page of it ended, or its user left the server. */
async function findUnfinished(context: ServerContext): Promise<Row[]> {
  // Not waited for: another page may be uploading them for long.
  storeNotedFiles(context).catch(logError);
  await storeNoted(context).catch(logError);
  const waiting = await Promise.all(
    (['messages', 'thread_messages'] as const).map((table) =>
      context.database.get(table).query(Q.where('status', MessageStatus.TEMP), Q.sortBy('ts', Q.asc)).fetch(),
    ),
  );
  const abandoned = waiting.flat().filter(({ id }) => !isAtWork(context, id));
  return [...new Map(abandoned.map((row) => [row.id, row])).values()];
}

/** Another page that is still at a message, such as the share window, is waited for: it has an end then. */
const fail = (context: ServerContext, { id }: Row) =>
  runInOnePage(id, () => setStatus(context, id, MessageStatus.TEMP, MessageStatus.ERROR)).catch(logError);

/** Asks which messages of a room were deleted since any of those that may go on could have arrived. */
async function findDeleted(context: ServerContext, rid: string): Promise<string[]> {
  const since = beforeThen(Date.now() - GOES_ON_WITHIN);
  try {
    return await untilAnswered(context, `deleted-${rid}`, () => askDeleted(context, rid, since));
  } catch (error) {
    if (isCancelled(error)) throw error;
    // Whoever may not read the room any more learns from the sending what has become of it.
    logError(error);
    return [];
  }
}

type Resumption = {
  resending?: Promise<ReturnType<typeof goOn>>;
  /** What was recent as the server was opened. It is given the time that this one takes to answer. */
  awaiting: Set<string>;
};
const getResumption = oneFor((_: ServerContext): Resumption => ({ awaiting: new Set() }));

/** Goes on with what was written just before its page ended. */
function goOn(context: ServerContext, rows: Row[]) {
  const { awaiting } = getResumption(context);
  const begin = Date.now();
  const deleted = new Map<string, Promise<string[]>>();
  // What takes longer to find would be overtaken by what was written after it.
  const lookInOrder = inOrder();

  const finish = (row: Row) =>
    runInOnePage(row.id, async () => {
      const { id } = row;
      const rid = row.subscription.id!;
      const findWaiting = async () =>
        (await lookInOrder(() => findRows(context, id))).filter(
          ({ status }) => status === MessageStatus.TEMP,
        );
      if (!(await findWaiting()).length) return;
      // The server may have had it, and somebody may have deleted it since.
      if (!deleted.has(rid)) deleted.set(rid, findDeleted(context, rid));
      const gone = await Promise.race([deleted.get(rid)!, pause(GOES_ON_WITHIN).then((): string[] => [])]);
      if (gone.includes(id)) await storeMessages(context, rid, { remove: [{ _id: id }] });
      else if (Date.now() - begin < GOES_ON_WITHIN) await deliverStored(context, await findWaiting());
      else await setStatus(context, id, MessageStatus.TEMP, MessageStatus.ERROR);
    }).catch(logError);

  return rows.map((row) => ({
    rid: row.subscription.id,
    isDone: isRecent(row) || awaiting.has(row.id) ? finish(row) : fail(context, row),
  }));
}

/**
 * To be called as a server is opened, before anything is sent there. What may go on by itself is given time until the server
 * can be reached.
 */
export async function failUnfinished(context: ServerContext): Promise<void> {
  const failAll = (rows: Row[]) => Promise.all(rows.map((row) => fail(context, row)));
  const resumption = getResumption(context);
  const { resending } = resumption;
  const rows = await findUnfinished(context);
  const recent = rows.filter(isRecent);
  const giveUp = () => {
    for (const { id } of recent) resumption.awaiting.delete(id);
    // Whoever has gone on finds out at the return.
    if (isCurrent(context) && resumption.resending === resending) void failAll(recent);
  };
  for (const { id } of recent) resumption.awaiting.add(id);
  if (recent.length) setTimeout(giveUp, GOES_ON_WITHIN);
  await failAll(rows.filter((row) => !recent.includes(row)));
}

/** To be called whenever the server can be reached again: goes on with what was written just before a page ended. */
export function sendUnfinished(context: ServerContext) {
  const resumption = getResumption(context);
  // What is written now must not overtake what waits for the last time's.
  const former = resumption.resending?.catch(() => []);
  const resending = findUnfinished(context).then(async (rows) => {
    const goingOn = goOn(context, rows);
    return [...((await former) ?? []), ...goingOn];
  });
  resumption.resending = resending;
  resending.catch(logError);
}

const LOOK_AGAIN = 100;

const entries = inTurnByRoom();

/**
 * As `isLetIn`, for what is written now: what was found as the server was opened goes before it, once that can be reached. Those
 * that wait keep their order.
 */
export const isLetInNext = (context: ServerContext, room: string): Promise<boolean> =>
  entries(context, room, async () => {
    const resumption = getResumption(context);
    while (await isLetIn(context)) {
      if (!isCurrent(context) || resumption.resending || !resumption.awaiting.size) return true;
      await pause(LOOK_AGAIN);
    }
    return false;
  });

/** Ends when that of a room has gone. */
export async function awaitUnfinished(context: ServerContext, room: string) {
  const all = await getResumption(context).resending?.catch(() => []);
  await Promise.all((all ?? []).filter(({ rid }) => rid === room).map(({ isDone }) => isDone));
}

/** Longer than a page that lives on takes to store what it has noted. */
const STORED_WITHIN = 1000;

/**
 * Takes over what is written in another page from now on, should that end before it is sent: a share window may be closed at
 * once.
 */
export function followOtherPages(context: ServerContext, isReached: () => boolean) {
  const takeOver = async () => {
    if (isReached()) goOn(context, await findUnfinished(context));
    else await failUnfinished(context);
  };
  const look = debounce(() => void takeOver().catch(logError), STORED_WITHIN);
  const stop = onNoteElsewhere(context, () => (isCurrent(context) ? look() : stop()));
}
