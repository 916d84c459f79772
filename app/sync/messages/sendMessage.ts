import { Q } from '@nozbe/watermelondb';

import {
  assignFields,
  type MessageRecord,
  prepareCreate,
  type SubscriptionRecord,
  type ThreadMessageRecord,
} from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { E2E_MESSAGE_TYPE, E2E_STATUS, isUnreadable } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { MessageStatus } from '@/lib/messageStatus';
import { oneFor } from '@/lib/oneFor';
import { randomString } from '@/lib/randomString';
import { makeThreadName } from '@/lib/rooms';
import { isFailure } from '@/platform/failure';
import { runInOnePage } from '@/platform/onePage';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import type { ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { getSubscriptionByRoomId } from '../rooms/lookups';
import { inTurnByRoom } from './inTurnByRoom';
import { getMessageById, getThreadById, getThreadMessageById } from './lookups';
import { getNews } from './MessageNews';
import { storeMessages } from './storeMessages';
import type { MessagePayload } from './types';
import { endNote, findUnstored, noteUnstored } from './unstored';

export type NewMessage = {
  rid: string;
  msg: string;
  /** Id of the thread that is answered. */
  tmid?: string;
  /** Shows the answer in the room as well. */
  tshow?: boolean;
  /** It was written in the room's own composer, not in a thread's: no draft is left there then. */
  endsDraft?: boolean;
};

type Outgoing = Omit<NewMessage, 'endsDraft'> & { _id: string };

type Writing = { endsDraft: boolean; writtenAt: number };

type Row = MessageRecord | ThreadMessageRecord;

/** Takes the rows of a new message while they are still being written, which takes longer than a finger notices. */
type ShowNow = (rows: Row[]) => void;

const UNSTORED = 'message-';
const nameOf = ({ _id }: Outgoing) => UNSTORED + _id;

/** The rows under which a message is stored: its own, and the one in its thread. */
const findRows = async (context: ServerContext, id: string) =>
  (await Promise.all([getMessageById(context, id), getThreadMessageById(context, id)])).filter(
    (row) => row !== null,
  );

/** Moves a message on, unless the server has delivered it back in the meantime. */
const setStatus = (context: ServerContext, id: string, from: MessageStatus, to: MessageStatus) =>
  context.database.write(async () => {
    const rows = (await findRows(context, id)).filter(({ status }) => status === from);
    await context.database.batch(rows.map((row) => row.prepareUpdate(() => void (row.status = to))));
    return rows.length > 0;
  });

/** A message goes below all that is there, also where the device's clock is behind the server's. */
export async function findTimeForNew(context: ServerContext, rid: string) {
  const [newest] = await context.database
    .get('messages')
    .query(Q.where('rid', rid), Q.sortBy('ts', Q.desc), Q.take(1))
    .fetch();
  return new Date(Math.max(Date.now(), getNews(context).latest + 1, newest ? +newest.ts + 1 : 0));
}

/** In an encrypted room a message counts as encrypted, though its text is clear here. */
const kindIn = (room: SubscriptionRecord | null | undefined) =>
  room?.encrypted ? { t: E2E_MESSAGE_TYPE, e2e: E2E_STATUS.DONE } : { t: null, e2e: null };

/** Shows a message at once, with all that a reply changes of its thread. */
async function storeOutgoing(
  context: ServerContext,
  { _id, rid, msg, tmid, tshow }: Outgoing,
  { endsDraft, writtenAt }: Writing,
  showNow?: ShowNow,
) {
  const { database } = context;
  const { id: userId = '1', username, name } = getUserSelector(store.getState());
  await database.write(async () => {
    const [ts, [room], head, thread] = await Promise.all([
      findTimeForNew(context, rid),
      database.get('subscriptions').query(Q.where('id', rid)).fetch(),
      getMessageById(context, tmid),
      getThreadById(context, tmid),
    ]);
    const u = { _id: userId, username, name };
    const _updatedAt = new Date(writtenAt);
    const fields = { msg, ts, _updatedAt, status: MessageStatus.TEMP, u, ...kindIn(room) };
    const title = head ?? thread;

    const message = prepareCreate(database.get('messages'), _id, (row) => {
      row.subscription.id = rid;
      assignFields(row, fields);
      const tmsg = title && !isUnreadable(title) ? makeThreadName(title) : null;
      if (tmid) assignFields(row, { tmid, tshow, tmsg });
    });
    const reply =
      tmid &&
      prepareCreate(database.get('thread_messages'), _id, (row) => {
        assignFields(row, fields);
        row.subscription.id = rid;
        row.rid = tmid;
      });
    showNow?.(reply ? [message, reply] : [message]);

    await database.batch(
      [
        message,
        reply,
        head?.prepareUpdate((row) => {
          row.tlm = ts;
          row.tcount = (row.tcount ?? 0) + 1;
        }),
        head &&
          !thread &&
          prepareCreate(database.get('threads'), head.id, (row) => {
            row.subscription.id = rid;
            const { msg: text, ts: sentAt, u, attachments, t: type, e2e: state } = head;
            assignFields(row, { msg: text, ts: sentAt, u, attachments, t: type, e2e: state, tlm: ts });
            assignFields(row, { tmid: head.id, _updatedAt: new Date(), status: MessageStatus.SENT });
          }),
        endsDraft && room?.draftMessage && room.prepareUpdate((row) => void (row.draftMessage = null)),
      ].filter(Boolean) as never,
    );
  });
}

const inTurn = inTurnByRoom();

/** A page that is being left loses its calls just before it ends. Those have not failed: the next page goes on with them. */
const LAST_MOMENT = 500;

/** Another page may be at what was written before, and itself wait for this one. */
const LONGEST_WAIT = 3000;

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** On a slow line, and no longer where there is none. */
const LONGEST_LOGIN = 10_000;

/** Right after the start the login is still on its way. With it come what was written before, and the keys of encrypted rooms. */
async function awaitLogin() {
  const { isAuthenticated, user } = store.getState().login;
  if (isAuthenticated || !user.token) return;
  let stop!: () => void;
  const login = new Promise<void>((resolve) => (stop = resolve));
  AppEventEmitter.on('connected', stop);
  await Promise.race([login, pause(LONGEST_LOGIN)]);
  AppEventEmitter.off('connected', stop);
}

/** Runs a job when its turn has come. */
type InTurn = <T>(job: () => Promise<T>) => Promise<T>;

const atWork = new Set<string>();

/** Tells this page and others, which would else take a message for abandoned, that it is being sent. Nothing waits for that. */
async function holdMessage<T>(id: string, send: () => Promise<T>): Promise<T> {
  atWork.add(id);
  const work = send();
  runInOnePage(id, () => work.catch(() => {})).catch(logError);
  try {
    return await work;
  } finally {
    atWork.delete(id);
  }
}

/**
 * Hands a stored message to the server; notes how that went, and answers it. The next one of the room waits for it, since
 * whatever arrives first stands first for everyone; the call's time limit sees to it that none waits for ever.
 */
const deliver = (context: ServerContext, message: Outgoing, whenDue: InTurn = (job) => job()) =>
  whenDue(() => inTurn(context, message.rid, () => hand(context, message)));

async function hand(context: ServerContext, message: Outgoing): Promise<boolean> {
  const setEnd = (status: MessageStatus) =>
    setStatus(context, message._id, MessageStatus.TEMP, status).catch(logError);
  let delivered: MessagePayload | undefined;
  try {
    ({ message: delivered } = await context.client.sendMessage(
      await getEncryption(context).encryptMessage(message),
    ));
  } catch (error) {
    logError(error);
    if (isFailure(error, 'Network_failed')) await pause(LAST_MOMENT);
    await setEnd(MessageStatus.ERROR);
    return false;
  }
  if (delivered) await storeMessages(context, message.rid, { update: [delivered] }).catch(logError);
  await setEnd(MessageStatus.SENT);
  return true;
}

/**
 * Shows a message at once and sends it; answers whether the server took it. Fails only when it could not be stored, and
 * then it was not sent; one that can't be sent is kept, marked as failed. With `whenDue` it may wait for its turn among others.
 */
export function sendMessage(
  context: ServerContext,
  { rid, msg, tmid, tshow, endsDraft = false }: NewMessage,
  showNow?: ShowNow,
  whenDue?: InTurn,
): Promise<boolean> {
  const message: Outgoing = { _id: randomString(17), rid, msg, ...(tmid && { tmid, tshow: !!tshow }) };
  return holdMessage(message._id, async () => {
    const writing = { endsDraft, writtenAt: Date.now() };
    noteUnstored(context, nameOf(message), { ...message, ...writing });
    // Should this fail, the text goes back to its field.
    await storeOutgoing(context, message, writing, showNow).finally(() => endNote(context, nameOf(message)));
    await awaitLogin();
    // What was written before it goes first.
    await Promise.race([awaitUnfinished(context, rid), pause(LONGEST_WAIT)]);
    return deliver(context, message, whenDue);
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

async function deliverStored(context: ServerContext, rows: Row[], shownThread?: string): Promise<boolean> {
  const [stored] = rows;
  // A second press finds it under way.
  if (!stored) return true;
  const tmid = rows.map((row) => ('tmid' in row ? row.tmid : row.rid)).find(Boolean) ?? shownThread;
  const message = {
    _id: stored.id,
    rid: stored.subscription.id!,
    msg: stored.msg ?? '',
    ...(tmid && { tmid, tshow: 'tshow' in stored && !!stored.tshow }),
  };
  await awaitLogin();
  return deliver(context, message);
}

/** Sends a failed message again, under the same id and into the same thread, and answers whether it failed no more. Never fails. */
export async function resendMessage(
  context: ServerContext,
  { id }: { id: string },
  shownThread?: string,
): Promise<boolean> {
  try {
    return await holdMessage(id, async () => deliverStored(context, await takeUp(context, id), shownThread));
  } catch (error) {
    logError(error);
    return false;
  }
}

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
async function awaitUnfinished(context: ServerContext, room: string) {
  const all = await getResumption(context).resending?.catch(() => []);
  await Promise.all((all ?? []).filter(({ rid }) => rid === room).map(({ isDone }) => isDone));
}
