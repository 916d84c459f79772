import type { TextKey } from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { askAgain, isOneTooMany, mayPass } from '@/lib/askAgain';
import { E2E_MESSAGE_TYPE } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { MessageStatus } from '@/lib/messageStatus';
import { pause } from '@/lib/pause';
import { Failure, isUnanswered, networkFailure } from '@/platform/failure';
import { runInOnePage } from '@/platform/onePage';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { isSharing } from '@/store/selectors';

import { awaitLogin } from '../awaitLogin';
import { isCurrent, type ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { getHeardNow, isEncryptedNow } from '../rooms/heardNow';
import { askDeleted, beforeNow, beforeThen } from './askDeleted';
import { inTurnByRoom } from './inTurnByRoom';
import { STORE_AGAIN_AFTER } from './loadUntilThere';
import { waitTogether } from './outage';
import { findRows, makeSecret, type Outgoing, type Row, setStatus } from './outgoing';
import { storeMessages } from './storeMessages';
import type { MessagePayload } from './types';

const turns = inTurnByRoom();

/** What is written to a room reaches the server in the order in which it was sent, also over a look into another workspace. */
export const inTurn = <T>({ database }: ServerContext, rid: string, job: () => Promise<T>) =>
  turns(database, rid, job);

/** A page that is being left loses its calls just before it ends. Those have not failed: the next page goes on with them. */
const LAST_MOMENT = 500;

/** Runs a job when its turn has come. */
export type InTurn = <T>(job: () => Promise<T>) => Promise<T>;

/** What this page is sending, and for which opening of its server. */
export const atWork = new Map<string, ServerContext>();

/** Whoever comes back to a server may have to go on with what they left there, and finds it like another page's. */
export const isAtWork = (context: ServerContext, id: string) => atWork.get(id) === context;

/** To be called as a session ends: nothing that was written in it is sent any more, wherever the user has been since. */
export function callOffTexts(server: string) {
  for (const [id, context] of atWork) {
    if (context.server !== server) continue;
    atWork.delete(id);
    context.client.abortTexts();
    getHeardNow(context).end();
  }
}

/** Tells this page and others, which would else take a message for abandoned, that it is being sent. Nothing waits for that. */
export async function holdMessage<T>(context: ServerContext, id: string, send: () => Promise<T>): Promise<T> {
  atWork.set(id, context);
  const work = send();
  runInOnePage(id, () => work.catch(() => {})).catch(logError);
  try {
    return await work;
  } finally {
    if (isAtWork(context, id)) atWork.delete(id);
  }
}

type Tries = {
  /** Runs each of them. */
  attempt: InTurn;
  /** There may have been others until then, in this run of the app or another: the server may have had it. */
  before?: number;
};

/**
 * Hands a stored message to the server; notes how that went, and answers it. The next one of the room waits for it, since
 * whatever arrives first stands first for everyone. Where the line breaks, all that wait are given up together. One of many
 * that go out together waits for its turn among them, and for the line without an end: nobody stands by to send each again.
 */
export function deliver(
  context: ServerContext,
  message: Outgoing,
  { whenDue, triedBefore: before }: { whenDue?: InTurn; triedBefore?: number } = {},
): Promise<boolean> {
  const tries: Tries = { attempt: whenDue ? (job) => job() : waitTogether(context), before };
  const send = async () => {
    const answer = await inTurn(context, message.rid, () => hand(context, message, tries));
    // The next one doesn't wait for the database, which may be busy with what others write.
    if (answer) await storeAnswer(context, message, answer);
    return Boolean(answer);
  };
  return whenDue ? whenDue(send) : send();
}

const UNENCRYPTED: TextKey[] = [
  'Encryption_off',
  'Encryption_needs_password',
  'Encryption_awaits_key',
  'Encryption_unknown',
];

/** Whoever shows the room tells why, and what helps. */
function tellUnencrypted({ _id, rid }: Outgoing, error: unknown) {
  if (!(error instanceof Failure) || !UNENCRYPTED.includes(error.textKey)) return;
  AppEventEmitter.emit('NOT_ENCRYPTED', { id: _id, rid, reason: error.textKey });
}

/** What was written for a clear room that has been encrypted since is secret too. */
async function encrypt(context: ServerContext, message: Outgoing) {
  const isSecret = message.t ?? (await isEncryptedNow(context, message.rid, true));
  if (isSecret && !message.t) await makeSecret(context, message._id);
  return getEncryption(context).encryptMessage(isSecret ? { ...message, t: E2E_MESSAGE_TYPE } : message);
}

/**
 * Answers whether the server may have had a message that somebody has deleted since it was first sent. Fails where that can't be
 * found out: whoever may not read the room may not write there either.
 */
async function isGone(context: ServerContext, { _id, rid }: Outgoing, since: number) {
  try {
    return (await askDeleted(context, rid, since)).includes(_id);
  } catch (error) {
    // A server in trouble answers later.
    throw mayPass(error) && !isOneTooMany(error) ? networkFailure(error) : error;
  }
}

type Answer = { message?: MessagePayload; isDeleted?: boolean };

/** The line may be there for moments only. */
const NEXT_TRY = 2000;
/** A server that takes so many texts a minute may count those that it refuses, too. */
const NEXT_TRY_WITH_LIMIT = 15_000;

/** Whether a message whose answer was lost has come back by the live news. */
const hasComeBack = async (context: ServerContext, { _id }: Outgoing) =>
  (await findRows(context, _id)).some(({ status }) => status === MessageStatus.SENT);

/** Sends a message again for as long as nobody answers, or the server has had too many, and it isn't given up. */
function sendUntilAnswered(
  context: ServerContext,
  message: Outgoing,
  { attempt, before }: Tries,
  send: () => Promise<Answer>,
) {
  let begin = before && beforeThen(before);
  const ask = async () => {
    // A start without a line has no login yet, and the server would refuse what comes without one.
    if (!context.client.getLogin()) throw networkFailure('There is no login yet');
    if (begin && (await hasComeBack(context, message))) return {};
    if (begin && (await isGone(context, message, begin))) return { isDeleted: true };
    const now = beforeNow(context);
    return send().catch((error) => {
      // What the server has refused, nobody can have deleted.
      if (isUnanswered(error)) begin ??= now;
      throw error;
    });
  };
  const askUntilAnswered = () =>
    askAgain<Answer>(
      () => attempt(ask),
      () => isCurrent(context),
      isUnanswered,
      NEXT_TRY,
    );
  // Those behind it go out also after their user has gone on to another server, and would overtake it.
  const isWanted = () => isCurrent(context) || isAtWork(context, message._id);
  return askAgain(askUntilAnswered, isWanted, isOneTooMany, NEXT_TRY_WITH_LIMIT);
}

/** A device without room for it now may have some later. Else the message would seem to be on its way for ever. */
const setEnd = (context: ServerContext, id: string, status: MessageStatus): Promise<unknown> =>
  setStatus(context, id, MessageStatus.TEMP, status).catch((error) => {
    logError(error);
    setTimeout(() => isCurrent(context) && setEnd(context, id, status), STORE_AGAIN_AFTER);
  });

/** Answers nothing where the server has not taken it. */
async function hand(context: ServerContext, message: Outgoing, tries: Tries): Promise<Answer | undefined> {
  try {
    const send = async () => context.client.sendMessage(await encrypt(context, message));
    // Whoever shares something waits to be told.
    if (isSharing(store.getState())) return await send();
    return await sendUntilAnswered(context, message, tries, send);
  } catch (error) {
    logError(error);
    if (isCurrent(context)) {
      AppEventEmitter.emit('NOT_SENT', { error });
      tellUnencrypted(message, error);
    } else if (!(error instanceof Refusal)) {
      // Its user has gone on. It does so, too, once they are back.
      return undefined;
    }
    if (isUnanswered(error)) await pause(LAST_MOMENT);
    await setEnd(context, message._id, MessageStatus.ERROR);
    return undefined;
  }
}

async function storeAnswer(context: ServerContext, { _id, rid }: Outgoing, answer: Answer) {
  const { isDeleted, message: delivered } = answer;
  const changes = isDeleted ? { remove: [{ _id }] } : delivered && { update: [delivered] };
  if (changes) await storeMessages(context, rid, changes).catch(logError);
  await setEnd(context, _id, MessageStatus.SENT);
}

/** Answers false where the user has left the server before: what waits there goes on at the return, as after a page's end. */
export const isLetIn = (context: ServerContext) =>
  awaitLogin(context).then(
    () => true,
    () => false,
  );

/** Hands over what stands in rows that wait. */
export async function deliverStored(
  context: ServerContext,
  rows: Row[],
  shownThread?: string,
): Promise<boolean> {
  const [stored] = rows;
  // A second press finds it under way.
  if (!stored) return true;
  const tmid = rows.map((row) => ('tmid' in row ? row.tmid : row.rid)).find(Boolean) ?? shownThread;
  const message: Outgoing = {
    _id: stored.id,
    rid: stored.subscription.id!,
    msg: stored.msg ?? '',
    // Its room may be gone from here by now, and what was known of it.
    ...(stored.t === E2E_MESSAGE_TYPE && { t: E2E_MESSAGE_TYPE }),
    ...(tmid && { tmid, tshow: 'tshow' in stored && !!stored.tshow }),
  };
  return (await isLetIn(context)) && deliver(context, message, { triedBefore: Date.now() });
}
