import { type Collection, type Model, Q } from '@nozbe/watermelondb';

import { assignFields, findRecords, prepareCreate, prepareSave, type StoredMessage } from '@/database';
import { logError } from '@/lib/log';
import { MessageStatus } from '@/lib/messageStatus';

import type { ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { quotesMissing } from '../encryption/quotes';
import type { Time } from '../syncTime';
import { buildMessage, isMessage } from './buildMessage';
import { endThreads } from './endedThreads';
import { fillMessage, fillReply } from './fillMessage';
import { findMarkers } from './findMarkers';
import { findSyncState } from './lookups';
import { generateLoadMoreId, MESSAGE_TYPE_LOAD_MORE, MESSAGE_TYPE_LOAD_NEXT_CHUNK } from './markers';
import { type Deletion, getNews } from './MessageNews';
import { findCopies } from './messageTables';
import { preparePlaces } from './places';
import { removeMedia } from './removeMedia';
import { planMarkers, type Stretch } from './roomKnowledge';
import { nameThreads } from './threadTitles';
import type { MessagePayload } from './types';

/** A page of history. */
export type Page = Stretch & {
  /** The type of the marker for what is older. */
  olderMarker?: string;
  /** It is the room's latest page, whatever was stored before. */
  isLatest?: boolean;
  /** Its oldest message, unless that is the first one stored with it. */
  oldest?: MessagePayload;
};

type Batch = {
  update?: MessagePayload[];
  /** Deleted on the server. */
  remove?: Deletion[];
  /** Set when `update` is one. */
  page?: Page;
  /** Replies of a thread, or what threads hang on: on their own, they say nothing of the room's history. */
  only?: 'replies' | 'heads';
  /** From when on the room's changes are to be asked for once this is stored. */
  syncTime?: Date;
  /** The same for changes in its list of threads. */
  threadSyncTime?: Date;
};

/** One that can't be read must not keep the others out. */
export function build(messages: MessagePayload[]): MessagePayload[] {
  return messages.flatMap((message) => {
    try {
      return [buildMessage(message)];
    } catch (error) {
      logError(error);
      return [];
    }
  });
}

const timeOf = ({ ts }: MessagePayload) => new Date(ts as Time).getTime();

/** In the moment of the oldest new message, the place after those that are stored: a burst may have been cut there. */
async function findCut<R extends StoredMessage>(
  table: Collection<R>,
  messages: MessagePayload[],
  fresh: MessagePayload[],
) {
  const oldest = fresh.reduce((first, each) => (timeOf(each) < timeOf(first) ? each : first));
  const time = timeOf(oldest);
  // Replies are filed under their thread.
  const home = (table.table === 'thread_messages' ? oldest.tmid : oldest.rid) as string;
  const stored = await table
    .query(Q.where('rid', home), Q.where('ts', Q.gte(time)), Q.where('ts', Q.lt(time + 1)))
    .fetch();
  const told = new Set(messages.map(({ _id }) => _id));
  const places = stored.flatMap(({ id, placeInMoment }) => (told.has(id) ? [] : placeInMoment));
  return { time, next: Math.max(-1, ...places) + 1 };
}

/**
 * The places of messages that were sent in the same moment, by the order in which the server tells them. Those that are known
 * already may have come in any.
 */
async function findPlaces<R extends StoredMessage>(
  table: Collection<R>,
  messages: MessagePayload[],
  isKnown: (id: string) => boolean,
): Promise<Map<string, number>> {
  const fresh = messages.filter(({ _id }) => !isKnown(_id));
  if (!fresh.length) return new Map();
  const cut = await findCut(table, messages, fresh);
  const moments = new Map<number, string[]>();
  for (const message of messages) {
    const time = timeOf(message);
    moments.set(time, [...(moments.get(time) ?? []), message._id]);
  }
  const places = new Map<string, number>();
  for (const [time, ids] of moments) {
    const first = time === cut.time ? cut.next : 0;
    if (ids.every(isKnown) || ids.length + first === 1) continue;
    ids.forEach((id, index) => places.set(id, first + index));
  }
  return places;
}

/** What changes in one table: records are made, changed and removed by the ids of their messages. */
async function prepareTable<R extends StoredMessage>(
  table: Collection<R>,
  messages: MessagePayload[],
  removedIds: string[],
  fill: (row: R, message: MessagePayload) => void,
): Promise<() => Model[]> {
  const ids = [...messages.map(({ _id }) => _id), ...removedIds];
  if (!ids.length) return () => [];
  const stored = await findRecords(table, ids);
  const places = await findPlaces(table, messages, (id) => stored.has(id));
  return () => [
    ...messages.map((message) =>
      prepareSave(table, message._id, stored.get(message._id), (row) => {
        fill(row, message);
        const place = places.get(message._id);
        if (place !== undefined) row.takePlaceInMoment(place);
      }),
    ),
    ...removedIds.flatMap((id) => stored.get(id)?.prepareDestroyPermanently() ?? []),
  ];
}

/** Makes the marker that borders on a message. */
const prepareMarker = (
  { database }: ServerContext,
  t: string,
  border: MessagePayload,
  id = generateLoadMoreId(border._id),
) =>
  prepareCreate(database.get('messages'), id, (row) => {
    const offset = t === MESSAGE_TYPE_LOAD_NEXT_CHUNK ? 1 : -1;
    const ts = new Date(new Date(border.ts as string).getTime() + offset);
    row.subscription.id = border.rid;
    assignFields(row, { t, ts, msg: border.msg, _updatedAt: new Date(), status: MessageStatus.SENT });
  });

async function prepareMarkers(
  context: ServerContext,
  rid: string,
  messages: MessagePayload[],
  { olderMarker = MESSAGE_TYPE_LOAD_MORE, isLatest = false, oldest = messages[0], ...stretch }: Page,
  isSynced: boolean,
): Promise<() => Model[]> {
  const markers = await findMarkers(context, rid);
  const plan = planMarkers(markers, stretch, isSynced && !isLatest);
  const newest = messages.at(-1);
  // A page of a single message may have one on either side. No other message has an id that leads to the same.
  const newerId =
    newest && generateLoadMoreId(newest === oldest ? generateLoadMoreId(newest._id) : newest._id);
  return () => [
    ...plan.closed.map((marker) => marker.prepareDestroyPermanently()),
    ...(plan.isOlderMissing && oldest ? [prepareMarker(context, olderMarker, oldest)] : []),
    ...(plan.isNewerMissing && newest
      ? [prepareMarker(context, MESSAGE_TYPE_LOAD_NEXT_CHUNK, newest, newerId)]
      : []),
  ];
}

/**
 * As many are written at once. What the user does meanwhile is written in between. The pieces grow, since after each of them
 * the screen reads the whole room anew.
 */
const FIRST_PIECE = 200;
const LARGEST_PIECE = 3200;

/**
 * Stores what the server says of a room's messages. A page of history comes oldest first. Fails when not all of it could be
 * written; the room then counts as no further up to date than before.
 */
export async function storeMessages(context: ServerContext, rid: string, batch: Batch): Promise<void> {
  const { update = [], only } = batch;
  let begin = 0;
  for (let size = FIRST_PIECE; begin + size < update.length; size = Math.min(2 * size, LARGEST_PIECE)) {
    await storePiece(context, rid, { update: update.slice(begin, begin + size), only });
    begin += size;
  }
  await storePiece(context, rid, { ...batch, update: update.slice(begin) });
}

async function storePiece(context: ServerContext, rid: string, batch: Batch): Promise<void> {
  const { update = [], remove = [], page, only, threadSyncTime } = batch;
  const { database } = context;
  const news = getNews(context);
  const encryption = getEncryption(context);
  remove.forEach((each) => news.remove(each));

  const latest = new Map<string, { message: MessagePayload; isNew: () => boolean }>();
  for (const message of update.filter(isMessage)) {
    const isNew = news.note(message);
    if (isNew() || !latest.has(message._id)) latest.set(message._id, { message, isNew });
  }
  const messages = build(
    await encryption.decryptMessages([...latest.values()].map(({ message }) => message)),
  );
  if (!messages.length && !remove.length && !page && !batch.syncTime) return;

  const removed = await database.write(async () => {
    const isNew = ({ _id }: MessagePayload) => latest.get(_id)!.isNew();
    const outdated = messages.filter((message) => !isNew(message) && !news.isDeleted(message._id));
    // What is newer may have gone with its room, or not have been stored: then an older state is better than none.
    const stored = await findRecords(
      database.get('messages'),
      outdated.map(({ _id }) => _id),
    );
    const current = messages.filter(
      (message) => isNew(message) || (outdated.includes(message) && !stored.has(message._id)),
    );
    const present = new Set(current.map(({ _id }) => _id));
    const removedIds = remove.flatMap(({ _id }) => (present.has(_id) ? [] : _id));
    const { room, syncedAt } = await findSyncState(context, rid);
    // The room may have gone since its changes were asked for, with all that they belong to.
    const syncTime = syncedAt || page?.isLatest ? batch.syncTime : undefined;
    const isReply = ({ tmid }: MessagePayload) => !!tmid;
    const ended = only === 'replies' ? new Set() : await endThreads(context, current);
    const isHead = ({ _id, tlm }: MessagePayload) => !!tlm || ended.has(_id);
    const gone = removedIds.length ? await findCopies(context, removedIds) : [];
    await nameThreads(context, rid, current, removedIds);
    const changes = await Promise.all([
      prepareTable(database.get('messages'), only ? [] : current, removedIds, fillMessage),
      prepareTable(
        database.get('threads'),
        only === 'replies' ? [] : current.filter(isHead),
        removedIds,
        fillMessage,
      ),
      prepareTable(database.get('thread_messages'), current.filter(isReply), removedIds, fillReply),
      preparePlaces(context, rid, current),
      page ? prepareMarkers(context, rid, messages, page, !!syncedAt) : () => [],
    ]);
    const prepared = changes.flatMap((prepare) => prepare());
    const times = {
      ...(syncTime && { lastOpen: syncTime }),
      ...(threadSyncTime && { lastThreadSync: threadSyncTime }),
    };
    if (room && (syncTime || threadSyncTime))
      prepared.push(room.prepareUpdate((row) => assignFields(row, times)));
    await database.batch(prepared);
    if (syncTime && room) news.syncedAt.delete(rid);
    else if (syncTime) news.syncedAt.set(rid, syncTime);
    return gone;
  });
  removeMedia(context, removed);
  void encryption.checkStored(messages);
  void encryption.completeQuotes(messages.filter(quotesMissing).map(({ _id }) => _id));
}
