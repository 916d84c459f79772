import { Q } from '@nozbe/watermelondb';

import { E2E_MESSAGE_TYPE } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { MessageStatus } from '@/lib/messageStatus';
import { roomTypeToApiType, type RoomType } from '@/lib/rooms';
import { readIdentified } from '@/lib/shapes';
import { refusalId } from '@/platform/refusal';

import type { ServerContext } from '../context';
import { getRoomSummary } from '../rooms/lookups';
import { nextSyncTime, SETTLED_AFTER, type Time, unlessToCome } from '../syncTime';
import { isMessage } from './buildMessage';
import { findMarkers } from './findMarkers';
import { inTurnByRoom } from './inTurnByRoom';
import { fetchSingleMessage, findSyncState, isMissing } from './lookups';
import { MESSAGE_TYPE_LOAD_PREVIOUS_CHUNK } from './markers';
import { getNews } from './MessageNews';
import { isPrivateAnswer } from './privateAnswers';
import type { Stretch } from './roomKnowledge';
import { type Page, storeMessages } from './storeMessages';
import type { MessagePayload } from './types';

const PAGE_SIZE = 50;

/** The row that stands for what is to be loaded. */
type LoaderItem = { ts: Date };

type SyncReply = { result?: { updated?: MessagePayload[]; deleted?: { _id: string }[] } };
type PageReply = { messages?: MessagePayload[] };

const timeOf = ({ ts }: MessagePayload) => new Date(ts as Time).getTime();

/**
 * Some answers begin with the newest, which can't be seen where all are of one moment. Such messages keep the order in which
 * they were sent.
 */
function oldestFirst(messages: MessagePayload[], isUsuallyReversed = false): MessagePayload[] {
  const distance = messages.length ? timeOf(messages.at(-1)!) - timeOf(messages[0]!) : 0;
  const isReversed = distance ? distance < 0 : isUsuallyReversed;
  return (isReversed ? [...messages].reverse() : [...messages]).sort((a, b) => timeOf(a) - timeOf(b));
}

/** What can't be loaded is reported here, and told to whoever asked. */
const reported =
  <Args extends unknown[], Answer>(load: (...args: Args) => Promise<Answer>) =>
  async (...args: Args): Promise<Answer> => {
    try {
      return await load(...args);
    } catch (error) {
      logError(error);
      throw error;
    }
  };

/** What can't be stored is left out, and yet counts: a page that came full has more behind it. */
function readPage(reply: PageReply | null | undefined, isUsuallyReversed?: boolean) {
  if (!Array.isArray(reply?.messages)) throw new Error('The server did not answer with a list of messages');
  const messages = oldestFirst(reply.messages.filter(isMessage), isUsuallyReversed);
  return { messages, isFull: messages.length > 0 && reply.messages.length >= PAGE_SIZE };
}

const isGone = (context: ServerContext, id: string) =>
  fetchSingleMessage(context, id).then(
    () => false,
    (error) => {
      if (!isMissing(error)) throw error;
      return true;
    },
  );

/** Servers leave out notices that their settings hide. */
const IS_WRITTEN = [
  Q.where('status', MessageStatus.SENT),
  Q.or(Q.where('t', null), Q.where('t', E2E_MESSAGE_TYPE)),
];

/**
 * Single messages are stored long before the page that they stand in, and nobody may have heard since that they were deleted.
 * Those that the server doesn't have any more.
 */
async function findGone(
  context: ServerContext,
  rid: string,
  messages: MessagePayload[],
  { from, to }: Stretch,
) {
  const ids = new Set(messages.map(({ _id }) => _id));
  const stored = await context.database
    .get('messages')
    .query(
      Q.where('rid', rid),
      Q.where('ts', Q.between(Math.max(from, 0), Math.min(to, Number.MAX_SAFE_INTEGER))),
      ...IS_WRITTEN,
    )
    .fetch();
  const gone: { _id: string }[] = [];
  for (const message of stored) {
    const { id } = message;
    if (!ids.has(id) && !isPrivateAnswer(message) && (await isGone(context, id))) gone.push({ _id: id });
  }
  return gone;
}

async function storePage(
  context: ServerContext,
  rid: string,
  update: MessagePayload[],
  page: Page,
  syncTime?: Date,
) {
  const remove = await findGone(context, rid, update, page);
  await storeMessages(context, rid, { update, remove, page, syncTime });
}

type RoomPage = { rid: string; t: RoomType; loaderItem?: LoaderItem };

/** Loads the newest messages of a room, or with a marker those that are older. */
export const loadMessagesForRoom = reported(
  async (context: ServerContext, { rid, t, loaderItem }: RoomPage): Promise<void> => {
    const family = roomTypeToApiType(t);
    if (!family) return;
    const fetchPage = async (latest?: number) =>
      readPage(
        await context.client.get<PageReply>(`${family}.history`, {
          roomId: rid,
          count: PAGE_SIZE,
          latest: latest && new Date(latest).toISOString(),
        }),
        true,
      );

    if (!loaderItem) {
      const { messages, isFull } = await fetchPage();
      const from = isFull ? timeOf(messages[0]!) : -Infinity;
      // What came before the page would be stored above the place where older messages are loaded.
      const begin = unlessToCome(context, isFull ? new Date(from) : undefined);
      // Of an empty room all is still to come.
      const syncTime = nextSyncTime(context, messages, begin) ?? new Date(0);
      await storePage(context, rid, messages, { from, to: Infinity, isLatest: true }, syncTime);
      return;
    }

    // The marker stands a millisecond below its neighbour. That one is asked for again, since others may have been sent
    // in the same moment.
    const border = loaderItem.ts.getTime() + 1;
    let { messages, isFull } = await fetchPage(border + 1);
    if (isFull && timeOf(messages[0]!) >= border) ({ messages, isFull } = await fetchPage(border));
    const from = isFull ? timeOf(messages[0]!) : -Infinity;
    await storePage(context, rid, messages, { from, to: border });
  },
);

async function loadNewest(context: ServerContext, rid: string, room: { t?: string } | null) {
  const t = (room?.t as RoomType | undefined) ?? (await getRoomSummary(context, rid)).t;
  if (t) await loadMessagesForRoom(context, { rid, t });
}

/** Loads what was written around a message from long ago. */
export const loadSurroundingMessages = reported(
  async (context: ServerContext, { messageId, rid }: { messageId: string; rid: string }): Promise<void> => {
    const reply = await context.client.methodCallWrapper<
      PageReply & { moreBefore?: boolean; moreAfter?: boolean }
    >('loadSurroundingMessages', { _id: messageId, rid }, PAGE_SIZE);
    const { messages } = readPage(reply);
    if (!messages.length) return;
    await storePage(context, rid, messages, {
      from: reply.moreBefore ? timeOf(messages[0]!) : -Infinity,
      to: reply.moreAfter ? timeOf(messages.at(-1)!) : Infinity,
      olderMarker: MESSAGE_TYPE_LOAD_PREVIOUS_CHUNK,
    });
  },
);

/** Loads what comes after a marker. */
export const loadNextMessages = reported(
  async (
    context: ServerContext,
    { rid, loaderItem }: { rid: string; loaderItem: LoaderItem },
  ): Promise<void> => {
    const border = loaderItem.ts.getTime() - 1;
    const fetchPage = async (after: number) =>
      readPage(
        await context.client.methodCallWrapper<PageReply>(
          'loadNextMessages',
          rid,
          new Date(after),
          PAGE_SIZE,
        ),
      );
    let { messages, isFull } = await fetchPage(border - 1);
    if (isFull && timeOf(messages.at(-1)!) <= border) ({ messages, isFull } = await fetchPage(border));
    const to = isFull ? timeOf(messages.at(-1)!) : Infinity;
    await storePage(context, rid, messages, { from: border, to });
  },
);

/**
 * The newest message that stands here, and since when to ask for changes so that the server tells it again. One that doesn't
 * has lost it: it was restored from a backup. There is no such time where replies stand below, which would all come again too:
 * the server is then asked after the message alone.
 */
async function findNewest(context: ServerContext, rid: string) {
  const table = context.database.get('messages');
  const rows = await table
    .query(Q.where('rid', rid), ...IS_WRITTEN, Q.where('tmid', null), Q.sortBy('ts', Q.desc), Q.take(10))
    .fetch();
  const newest = rows.find((row) => !isPrivateAnswer(row));
  if (!newest) return undefined;
  const markers = await findMarkers(context, rid);
  const since = Math.max(+newest.ts - SETTLED_AFTER, ...markers.map(({ ts }) => +ts + 1));
  if (since >= +newest.ts) return undefined;
  const replies = table.query(
    Q.where('rid', rid),
    Q.where('tmid', Q.notEq(null)),
    Q.where('ts', Q.gt(+newest.ts)),
  );
  return { id: newest.id, since: (await replies.fetchCount()) ? undefined : since };
}

type Missed = {
  rid: string;
  lastOpen?: Date | null;
  /** Of what was known already, only messages since then count. */
  from?: number;
};

/** Asks for all that has changed in a room since it was last up to date, or since an earlier time. */
export const loadMissedMessages = reported(
  async (context: ServerContext, { rid, lastOpen, from = -Infinity }: Missed): Promise<void> => {
    const { room, syncedAt } = await findSyncState(context, rid);
    const wanted = [lastOpen, syncedAt].flatMap((time) => (time ? +time : []));
    if (!wanted.length) return;
    const newest = await findNewest(context, rid);
    const since = Math.min(...wanted);
    const { result } = await context.client.get<SyncReply>('chat.syncMessages', {
      roomId: rid,
      lastUpdate: new Date(Math.min(since, newest?.since ?? since)).toISOString(),
    });
    if (!result) throw new Error('The server did not answer with what was missed');
    const deleted = readIdentified(result.deleted) ?? [];
    const told = [...(result.updated ?? []), ...deleted].map((message) => message?._id);
    const { isDeleted } = getNews(context);
    // What has changed since some moment doesn't tell what else was lost.
    if (newest && !told.includes(newest.id) && !isDeleted(newest.id) && (await isGone(context, newest.id)))
      return loadNewest(context, rid, room);
    const isWanted = (message: MessagePayload) => {
      const changedAt = +new Date(message._updatedAt as Time);
      return !(changedAt <= since) && (timeOf(message) >= from || changedAt > +(syncedAt ?? 0));
    };
    const updated = oldestFirst((result.updated ?? []).filter(isMessage)).filter(isWanted);
    const syncTime = syncedAt ? nextSyncTime(context, [...updated, ...deleted], syncedAt) : undefined;
    // With it has come all that was written after that moment. It lies far back once an old message was marked as unread,
    // and closes the gaps since.
    const oldest = updated.find((message) => timeOf(message) >= since);
    const page = oldest && { from: since + 0.5, to: Infinity, oldest };
    await storeMessages(context, rid, { update: updated, remove: deleted, page, syncTime });
  },
);

/** How far back whoever loads a room anew sees it put right. */
const RECENT = 7 * 24 * 3600 * 1000;

/**
 * Loads anew what a room or thread holds: of a room the last days, as far as it is loaded without a gap. Whatever came from
 * beyond would stand above the place where older messages are loaded.
 */
export async function refreshMessages(context: ServerContext, { rid, tmid }: { rid: string; tmid?: string }) {
  if (tmid) return loadThreadMessages(context, { tmid, rid });
  const markers = await findMarkers(context, rid);
  const from = Math.max(...markers.map(({ ts }) => ts.getTime()));
  await loadMissedMessages(context, { rid, lastOpen: new Date(Math.max(Date.now() - RECENT, from)), from });
}

const inTurn = inTurnByRoom();

/** Brings a room up to date: with what was missed, or at its first opening with its newest messages. */
export const loadLatestMessages = (
  context: ServerContext,
  { rid, t }: { rid: string; t?: RoomType },
): Promise<void> =>
  inTurn(context, rid, async () => {
    const { room, syncedAt } = await findSyncState(context, rid);
    if (syncedAt) return loadMissedMessages(context, { rid });
    await loadNewest(context, rid, room ?? { t });
  });

/** Loads all replies of a thread. */
export const loadThreadMessages = reported(
  async (context: ServerContext, { tmid, rid }: { tmid: string; rid: string }): Promise<void> => {
    const messages = await context.client
      .methodCallWrapper<MessagePayload[] | null>('getThreadMessages', { tmid })
      .catch((error) => {
        // Its first message is gone. The replies stay, as far as they are stored.
        if (refusalId(error) === 'error-invalid-message') return null;
        throw error;
      });
    const isReply = (message: MessagePayload) => message.tmid === tmid && message.rid === rid;
    const update = (messages ?? []).filter((message) => isMessage(message) && isReply(message));
    await storeMessages(context, rid, { update, only: 'replies' });
  },
);
