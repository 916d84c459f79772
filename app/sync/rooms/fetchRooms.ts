import { Q } from '@nozbe/watermelondb';

import { id, readIdentified } from '@/lib/shapes';

import type { ServerContext } from '../context';
import { nextSyncTime, timeOf, unlessToCome } from '../syncTime';
import type { RoomNews } from './RoomNews';
import type { RoomChanges } from './storeRooms';
import type { RoomPayload, SubscriptionPayload } from './types';

type Reply<Entry> = { update: Entry[]; remove: { _id: string }[] };

function readReply<Entry extends { _id: string }>(reply: Partial<Reply<Entry>>): Reply<Entry> {
  const update = readIdentified<Entry>(reply?.update);
  if (!update) throw new Error('The server did not answer with a list of rooms');
  return { update, remove: readIdentified(reply.remove) ?? [] };
}

/**
 * With what was told meanwhile. Some of it may be older than the answer: from before the connection was cut. Not so where the
 * answer's date is still to come: the server's clock has been put back since.
 */
function addNews<Entry extends { _id: string }>(
  context: ServerContext,
  answered: Entry[],
  told: Map<string, Entry>,
  ridOf: (entry: Entry) => string,
): Entry[] {
  const all = new Map(answered.map((entry) => [ridOf(entry), entry]));
  for (const [rid, entry] of told) {
    const answeredAt = unlessToCome(context, new Date(timeOf(all.get(rid) ?? entry)));
    const isOlder = timeOf(entry) && answeredAt && timeOf(entry) < answeredAt.getTime();
    if (!isOlder) all.set(rid, entry);
  }
  return [...all.values()];
}

/** So many of the rooms that changed last are told again. */
const TOLD_AGAIN = 5;

/** The rooms that changed last, and when they did. */
async function findLatest({ client, database }: ServerContext) {
  const rows = await database
    .get('subscriptions')
    .query(
      Q.where('own_changed_at', Q.between(1, client.serverTime())),
      Q.sortBy('own_changed_at', Q.desc),
      Q.take(TOLD_AGAIN),
    )
    .fetch();
  return rows.map(({ id: rid, _id, ownChangedAt }) => ({ rid, _id, changedAt: +ownChangedAt! }));
}

/** What all members share has changed in these since then, as far as is known here. */
async function findChanged({ client, database }: ServerContext, since: Date) {
  const rows = await database
    .get('subscriptions')
    .query(Q.where('shared_changed_at', Q.between(+since + 1, client.serverTime())))
    .fetch();
  return rows.map(({ id: rid, _id, sharedChangedAt }) => ({ rid, _id, changedAt: +sharedChangedAt! }));
}

/** On a slow line thousands of rooms take minutes, and would take them again if they were given up. */
const ALL_ROOMS_LIMIT = 600_000;

/**
 * Answers what is to be stored, given what the live stream has told since the server was asked. That may be newer than the
 * answer, and counts: also where the device had no room for it.
 */
export type RoomsAnswer = (news: RoomNews) => RoomChanges & {
  syncTime?: Date;
  /** The server has lost what it told last: it was restored from a backup, and must be asked for everything. */
  isRestored: boolean;
};

/** Asks for what changed since a time, or for everything. */
export async function fetchRooms(
  context: ServerContext,
  since: Date | null | undefined,
): Promise<RoomsAnswer> {
  const { client, database } = context;
  const stored = since ? [] : await database.get('subscriptions').query().fetchIds();

  const latest = since ? await findLatest(context) : [];
  const changed = since ? await findChanged(context, since) : [];
  const times = latest.map(({ changedAt }) => changedAt - 1);
  const ask = (time: number) => (since ? { updatedSince: new Date(time).toISOString() } : undefined);
  const [subscriptionsReply, roomsReply] = await Promise.all([
    client.get<Partial<Reply<SubscriptionPayload>>>(
      'subscriptions.get',
      ask(Math.min(Number(since), ...times)),
      ALL_ROOMS_LIMIT,
    ),
    // Rooms change with each message: those since a membership's last change may be very many.
    client.get<Partial<Reply<RoomPayload>>>('rooms.get', ask(Number(since)), ALL_ROOMS_LIMIT),
  ]);
  const subscriptions = readReply(subscriptionsReply);
  subscriptions.update = subscriptions.update.filter(({ rid }) => id(rid));
  const rooms = readReply(roomsReply);

  // The two were answered one after the other: what one of them may have missed is asked for again.
  const subscriptionsTime = nextSyncTime(context, [...subscriptions.update, ...subscriptions.remove], since);
  const roomsTime = nextSyncTime(context, [...rooms.update, ...rooms.remove], since);

  // A complete answer leaves out the rooms that the user no longer belongs to.
  const present = new Set(subscriptions.update.map(({ rid }) => rid));
  const missing = stored.filter((rid) => !present.has(rid));
  const syncTime =
    subscriptionsTime && roomsTime && (subscriptionsTime < roomsTime ? subscriptionsTime : roomsTime);
  const gone = new Set([...subscriptions.remove, ...rooms.remove].map(({ _id }) => _id));
  const findLost = (known: typeof latest, answered: [rid: string, time: number][]) => {
    const times = new Map(answered);
    return known.filter(
      ({ rid, _id, changedAt }) => !gone.has(_id) && !gone.has(rid) && !((times.get(rid) ?? 0) >= changedAt),
    );
  };
  const lost = findLost(
    latest,
    subscriptions.update.map((each) => [each.rid, timeOf(each)]),
  );
  const lostRooms = findLost(
    changed,
    rooms.update.map((each) => [each._id, timeOf(each)]),
  );
  return (news) => ({
    syncTime,
    isRestored:
      lost.some(({ rid }) => !news.subscriptions.has(rid) && !news.removed.has(rid)) ||
      lostRooms.some(({ rid }) => !news.rooms.has(rid) && !news.removed.has(rid)),
    subscriptions: addNews(context, subscriptions.update, news.subscriptions, ({ rid }) => rid).filter(
      ({ rid }) => !news.removed.has(rid),
    ),
    rooms: addNews(context, rooms.update, news.rooms, ({ _id }) => _id).filter(
      ({ _id }) => !news.removed.has(_id),
    ),
    removedRooms: [...missing, ...rooms.remove.map(({ _id }) => _id), ...news.removed].filter(
      (rid) => !news.subscriptions.has(rid),
    ),
    removedSubscriptions: subscriptions.remove.map(({ _id }) => _id),
  });
}
