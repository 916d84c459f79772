import { Q } from '@nozbe/watermelondb';

import {
  assignFields,
  findRecord,
  findRecords,
  Overtaken,
  prepareSave,
  RoomRecord,
  saveBatch,
  type ServerDatabase,
  SubscriptionRecord,
} from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { isUnreadable } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { oneFor } from '@/lib/oneFor';
import { compareServerVersion, methods } from '@/lib/serverVersion';
import { inOrder } from '@/platform/inOrder';
import { store as appStore } from '@/store';

import { isCurrent, type ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { keepClearText } from '../encryption/keepClearText';
import { isMessage } from '../messages/buildMessage';
import { fillLastMessage } from '../messages/fillMessage';
import { getNews } from '../messages/MessageNews';
import { earlyRoomFields, merge, roomFields, type RoomFields } from './merge';
import { leaveOutdated, noteTimes } from './outdated';
import { keepChosen } from './pendingFields';
import type { RoomPayload, SubscriptionPayload } from './types';

export type RoomChanges = {
  subscriptions: SubscriptionPayload[];
  rooms: RoomPayload[];
  /** Ids of rooms that the user no longer belongs to. */
  removedRooms?: string[];
  /** Ids of the subscriptions themselves. */
  removedSubscriptions?: string[];
};

type Options = {
  /** Of the server, which decides how rooms are ordered. */
  version?: string | null;
  /** Rooms on screen: they follow their messages by themselves. */
  openRooms: string[];
  /** The changes happen now, and the two halves of a new room may come one after the other. */
  isLive?: boolean;
};

// What is read for a write must still hold when it comes, so those who store, change and remove rooms take turns.
const turnsOf = oneFor((_: ServerDatabase) => inOrder());

export const inTurn = <T>({ database }: ServerContext, job: () => Promise<T>): Promise<T> =>
  turnsOf(database)(job);

/** When the server last told of each room as its member has it, or that it is gone, by the number of such news. */
const toldOf = oneFor((_: ServerContext) => ({ count: 0, latest: new Map<string, number>() }));

function noteTold(context: ServerContext, rids: Iterable<string>) {
  const told = toldOf(context);
  told.count++;
  for (const rid of rids) told.latest.set(rid, told.count);
}

/** Answers what tells, later too, whether nothing has been told of a room since. */
export function watchNews(context: ServerContext): (rid: string) => boolean {
  const told = toldOf(context);
  const { count } = told;
  return (rid) => (told.latest.get(rid) ?? 0) <= count;
}

async function findRemoved(
  { database }: ServerContext,
  { subscriptions, removedRooms = [], removedSubscriptions = [] }: RoomChanges,
) {
  if (!removedRooms.length && !removedSubscriptions.length) return [];
  const isRemoved = Q.or(Q.where('id', Q.oneOf(removedRooms)), Q.where('_id', Q.oneOf(removedSubscriptions)));
  const records = await database.get('subscriptions').query(isRemoved).fetch();
  // A user who was removed from a room and let in again has it under a new subscription.
  const present = new Set(subscriptions.map(({ rid }) => rid));
  return records.filter(({ id }) => !present.has(id));
}

const untold = oneFor((_: ServerContext) => new Set<string>());

/** Whoever leaves or deletes a room knows; others have to be told. */
function tellRemoved(context: ServerContext, rids: Iterable<string>) {
  if (!isCurrent(context)) return;
  const own = Object.entries(appStore.getState().room.ending).flat(2);
  for (const rid of rids) {
    if (own.includes(rid)) untold(context).add(rid);
    else AppEventEmitter.emit('ROOM_REMOVED', { rid });
  }
}

/**
 * For whoever begins to give up a room. Should that fail, the answer says whether the room is gone all the same, as when
 * somebody else was faster or only the server's reply was lost, and then has its user told.
 */
export function watchLoss(context: ServerContext, rid: string): () => boolean {
  untold(context).delete(rid);
  return () => {
    const isGone = untold(context).delete(rid);
    if (isGone) AppEventEmitter.emit('ROOM_REMOVED', { rid });
    return isGone;
  };
}

/** Rooms of which only the user's part is stored: each that the server has told of itself has a list of those muted. */
export const findIncomplete = ({ database }: ServerContext, ...which: Q.Clause[]): Promise<string[]> =>
  database
    .get('subscriptions')
    .query(Q.where('muted', null), ...which)
    .fetchIds();

/** A room that is about to go, with all that is stored of it. */
async function takeApart(context: ServerContext, room: SubscriptionRecord) {
  const { messages, threads, threadMessages } = room;
  const contents = await Promise.all([messages.fetch(), threads.fetch(), threadMessages.fetch()]);
  // Whoever looks at it later, as at a public one, needs more than what changes from now on.
  getNews(context).syncedAt.delete(room.id);
  return [room, ...contents.flat()];
}

/**
 * The server's copies of a room's key go with the members. One who is let in again may be the only one to have the key, and
 * nobody else has what was typed: both stay here. Answers what prepares that.
 */
async function keepOwn({ database }: ServerContext, gone: SubscriptionRecord[]) {
  const kept = gone.filter(
    ({ E2EKey, formerE2EKey, draftMessage }) => formerE2EKey || E2EKey || draftMessage,
  );
  const known = await findRecords(
    database.get('rooms'),
    kept.map(({ id }) => id),
  );
  return () =>
    kept.map(({ id, E2EKey, formerE2EKey, draftMessage }) =>
      prepareSave(database.get('rooms'), id, known.get(id), (row) => {
        row.formerE2EKey = formerE2EKey || E2EKey;
        row.draftMessage = draftMessage;
      }),
    );
}

const fillSubscription = (row: SubscriptionRecord, fields: RoomFields) => {
  // A new announcement shows also where the last one was closed.
  if (fields.announcement && fields.announcement !== row.announcement) row.bannerClosed = false;
  const { lastMessage } = fields;
  const isSame = lastMessage && isUnreadable(lastMessage) && row.lastMessage?._id === lastMessage._id;
  assignFields(
    row,
    isSame ? { ...fields, lastMessage: keepClearText(row.lastMessage, lastMessage) } : fields,
  );
};

type Known = {
  subscriptions: Map<string, SubscriptionPayload>;
  rooms: Map<string, RoomPayload>;
  stored: Map<string, SubscriptionRecord>;
  earlyRooms: Map<string, RoomRecord>;
};

/** What is to be written of each room, by its id. */
function mergeAll({ subscriptions, rooms, stored, earlyRooms }: Known, { version }: Options) {
  const isOldServer = compareServerVersion(version, '3.7.0', methods.lowerThan);
  const merged = new Map<string, RoomFields>();
  // One that can't be read must not keep the others out.
  const add = (rid: string, mergeOne: () => RoomFields) => {
    try {
      merged.set(rid, mergeOne());
    } catch (error) {
      logError(error);
    }
  };
  for (const [rid, subscription] of subscriptions) {
    const room = rooms.get(rid);
    const early = room ? undefined : earlyRooms.get(rid);
    add(rid, () => {
      const fields = merge(subscription, room, isOldServer);
      return early ? { ...earlyRoomFields(early), ...fields } : fields;
    });
  }
  for (const [rid, room] of rooms) {
    const record = subscriptions.has(rid) ? undefined : stored.get(rid);
    if (record) add(rid, () => roomFields(room, record, isOldServer));
  }
  return merged;
}

/** Answers what prepares the last messages for the write, with those that could be decrypted put into the rooms. */
async function readMessages(context: ServerContext, rooms: Iterable<RoomFields>, openRooms: string[]) {
  const withMessage = [...rooms].filter(({ lastMessage }) => lastMessage);
  const messages = await getEncryption(context).decryptMessages(
    withMessage.map(({ lastMessage }) => lastMessage!),
  );
  withMessage.forEach((room, index) => (room.lastMessage = messages[index]));

  const { isDeleted } = getNews(context);
  const wanted = messages.filter(
    (message) => isMessage(message) && !openRooms.includes(message.rid) && !isDeleted(message._id),
  );
  // Two rooms that name the same one would have it written twice, which fails for all.
  const unique = new Map(wanted.map((message) => [message._id, message]));
  const stored = await findRecords(context.database.get('messages'), unique.keys());
  return () =>
    [...unique.values()].map((message) =>
      prepareSave(context.database.get('messages'), message._id, stored.get(message._id), (row) =>
        fillLastMessage(row, message),
      ),
    );
}

async function storeOnce(context: ServerContext, changes: RoomChanges, options: Options): Promise<string[]> {
  const { openRooms, isLive = false } = options;
  const removed = await findRemoved(context, changes);
  const removedIds = new Set(removed.map(({ id }) => id));
  const ids = new Set([
    ...changes.subscriptions.map(({ rid }) => rid),
    ...changes.rooms.map(({ _id }) => _id),
  ]);
  noteTold(context, [...changes.subscriptions.map(({ rid }) => rid), ...removedIds]);
  const stored = await findRecords(context.database.get('subscriptions'), ids);
  const weigh = () => leaveOutdated(context, changes, stored, isLive);
  const news = weigh();
  const subscriptions = new Map(news.subscriptions.map((each) => [each.rid, each]));
  const rooms = new Map(news.rooms.filter(({ _id }) => !removedIds.has(_id)).map((each) => [each._id, each]));

  const isUnknown = (rid: string) => !stored.has(rid);
  const earlyRooms = await findRecords(context.database.get('rooms'), [...ids].filter(isUnknown));
  const merged = mergeAll({ subscriptions, rooms, stored, earlyRooms }, options);
  const newEarlyRooms = [...rooms.values()].filter(
    ({ _id }) => isLive && isUnknown(_id) && !subscriptions.has(_id),
  );
  const usedEarlyRooms = [...earlyRooms.values()].filter(({ id }) => subscriptions.has(id));
  const encryption = getEncryption(context);
  const rekeyed = [...merged].filter(([rid, { E2EKey }]) => {
    const present = stored.get(rid)?.E2EKey ?? null;
    return E2EKey !== undefined && (E2EKey !== present || earlyRooms.get(rid)?.formerE2EKey);
  });
  await Promise.all(
    rekeyed.map(([rid, fields]) => encryption.keepFormerKey(fields, stored.get(rid) ?? earlyRooms.get(rid))),
  );
  for (const [rid, fields] of merged) encryption.noteRoomKey(rid, fields);
  const prepareMessages = await readMessages(context, merged.values(), openRooms);
  if (!merged.size && !newEarlyRooms.length && !removed.length) return [];
  const gone = (await Promise.all(removed.map((room) => takeApart(context, room)))).flat();
  const prepareOwn = await keepOwn(context, removed);

  const countOf = (all: typeof news) => all.subscriptions.length + all.rooms.length;
  const prepare = () => {
    // The records may have learned of another page's news since.
    if (countOf(weigh()) < countOf(news)) throw new Overtaken();
    return [
      ...[...merged].map(([rid, fields]) => {
        const record = stored.get(rid);
        keepChosen(context.database, rid, fields);
        return prepareSave(context.database.get('subscriptions'), rid, record, (row) => {
          fillSubscription(row, fields);
          if (!record) row.draftMessage = earlyRooms.get(rid)?.draftMessage || null;
          // It comes first in the list until its own record tells of its last message.
          if (isLive && !record && !rooms.has(rid)) row.roomUpdatedAt = new Date();
        });
      }),
      ...prepareMessages(),
      ...newEarlyRooms.map((room) =>
        prepareSave(context.database.get('rooms'), room._id, earlyRooms.get(room._id), (row) =>
          assignFields(row, room),
        ),
      ),
      ...prepareOwn(),
      ...[...gone, ...usedEarlyRooms].map((record) => record.prepareDestroyPermanently()),
    ];
  };
  await saveBatch(context.database, () => (isCurrent(context) ? prepare() : []));
  // With the key for a room comes what was written there before.
  void encryption.decryptPending(rekeyed.map(([rid]) => rid));
  if (rekeyed.some(([, { formerE2EKey }]) => formerE2EKey)) encryption.handBackKeys();
  void encryption.checkStored([...merged.values()].flatMap(({ lastMessage }) => lastMessage ?? []));
  tellRemoved(context, removedIds);
  return [...merged.keys()].filter((rid) => isUnknown(rid) && !rooms.has(rid));
}

/** Each time that another page comes first, less is left to store. */
const ATTEMPTS = 20;

async function store(context: ServerContext, changes: RoomChanges, options: Options): Promise<string[]> {
  for (let attempt = 1; ; attempt++) {
    try {
      const incomplete = await storeOnce(context, changes, options);
      noteTimes(context, changes);
      return incomplete;
    } catch (error) {
      if (!(error instanceof Overtaken) || attempt === ATTEMPTS) throw error;
    }
  }
}

/**
 * Stores what changed of the user's rooms, with their last messages, in one go. Answers the new ones of which only the
 * user's part was told.
 */
export const storeRooms = (context: ServerContext, changes: RoomChanges, options: Options) =>
  inTurn(context, () => store(context, changes, options));

/**
 * Has a room that the user just made at hand until the server's own news of it. What is stored of it by then is newer and
 * stays.
 */
export const storeNewRoom = (context: ServerContext, room: SubscriptionPayload) =>
  inTurn(context, async () => {
    const record = await findRecord(context.database.get('subscriptions'), room.rid);
    if (record) return;
    await store(
      context,
      { subscriptions: [{ open: true, ...room }], rooms: [] },
      { openRooms: [], isLive: true },
    );
  });

/** Adds what the server says of a room of which only the user's part is stored. What has come meanwhile is newer. */
export const completeRoom = (context: ServerContext, room: RoomPayload, options: Options) =>
  inTurn(context, async () => {
    const [lacking] = await findIncomplete(context, Q.where('id', room._id));
    if (lacking) await store(context, { subscriptions: [], rooms: [room] }, options);
  });

/** Changes a room here as the server has changed it, if that is still wanted when its turn comes. */
export const changeRoom = (
  context: ServerContext,
  rid: string,
  change: (row: SubscriptionRecord) => void,
  isWanted: (rid: string) => boolean,
): Promise<void> =>
  inTurn(context, async () => {
    const record = await context.database.find('subscriptions', rid);
    await saveBatch(context.database, () => [
      record && isCurrent(context) && isWanted(rid) && record.prepareUpdate(change),
    ]);
  });

/** Removes a room with all its messages, if that is still wanted when its turn comes. */
export const removeRoom = (
  context: ServerContext,
  rid: string,
  isWanted: (rid: string) => boolean = () => true,
): Promise<void> =>
  inTurn(context, async () => {
    const { database } = context;
    if (!isWanted(rid)) return;
    noteTold(context, [rid]);
    const record = await findRecord(database.get('subscriptions'), rid);
    // One that has only just come is not stored yet, but may be open.
    const gone = record ? await takeApart(context, record) : [];
    const prepareOwn = await keepOwn(context, record ? [record] : []);
    await saveBatch(database, () =>
      isCurrent(context) ? [...prepareOwn(), ...gone.map((each) => each.prepareDestroyPermanently())] : [],
    );
    tellRemoved(context, [rid]);
  });
