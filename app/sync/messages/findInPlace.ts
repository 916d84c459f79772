import { Q } from '@nozbe/watermelondb';

import type { MessageRecord, ThreadMessageRecord, ThreadRecord } from '@/database';
import { pause } from '@/lib/pause';
import { store } from '@/store';

import { awaitLogin } from '../awaitLogin';
import type { ServerContext } from '../context';
import { untilAnswered } from '../untilAnswered';
import { findMarkers } from './findMarkers';
import { loadSurroundingMessages, loadThreadMessages } from './history';
import { findSyncState, getMessageById, getThreadById, getThreadMessageById, getThreadName } from './lookups';
import { planMarkers } from './roomKnowledge';

/** How long a stored message waits for what stands around it. Then it is shown without, and that comes as it may. */
const PATIENCE = 2000;

type Place = { rid: string; tmid?: string };

/** That a message is stored says nothing of its neighbours: reactions, edits and answers each bring one alone. */
async function areNeighboursStored(context: ServerContext, rid: string, { ts }: MessageRecord) {
  const { syncedAt } = await findSyncState(context, rid);
  const markers = await findMarkers(context, rid);
  const { isOlderMissing, isNewerMissing } = planMarkers(markers, { from: +ts, to: +ts }, !!syncedAt);
  return !isOlderMissing && !isNewerMissing;
}

/** Loads what is missing around a stored message, for as long as a connection is to be hoped for. */
async function complete(context: ServerContext, home: string, load: () => Promise<void>) {
  const loadLate = async () => {
    await awaitLogin(context);
    await load();
  };
  // Reported where it fails. The message itself is there.
  const loading = untilAnswered(context, `around a message of ${home}`, loadLate).catch(() => {});
  const { connected, connecting } = store.getState().meteor;
  const patience = connected || connecting ? PATIENCE : 0;
  await Promise.race([loading, pause(patience)]);
}

async function findInRoom(context: ServerContext, id: string, rid: string) {
  const stored = await getMessageById(context, id);
  if (stored && (await areNeighboursStored(context, rid, stored))) return stored;
  const load = () => loadSurroundingMessages(context, { rid, messageId: id });
  await (stored ? complete(context, rid, load) : load());
  return getMessageById(context, id);
}

const findHead = async (context: ServerContext, id: string) =>
  (await getMessageById(context, id)) ?? getThreadById(context, id);

/** A thread is loaded as a whole, and its first message tells how many replies there are. */
async function areRepliesStored(context: ServerContext, { rid, tmid }: Required<Place>) {
  const head = await findHead(context, tmid);
  const isReply = Q.and(Q.where('rid', tmid), Q.where('subscription_id', rid));
  const count = await context.database.get('thread_messages').query(isReply).fetchCount();
  return count >= (head?.tcount ?? Infinity);
}

async function findInThread(context: ServerContext, id: string, place: Required<Place>) {
  const { rid, tmid } = place;
  if (id === tmid) {
    const head = await findHead(context, id);
    if (head) return head;
    // Stores it.
    await getThreadName(context, rid, tmid, id);
    return findHead(context, id);
  }
  const stored = await getThreadMessageById(context, id);
  if (stored && (await areRepliesStored(context, place))) return stored;
  const load = () => loadThreadMessages(context, place);
  await (stored ? complete(context, tmid, load) : load());
  return getThreadMessageById(context, id);
}

/**
 * The record of a message in its room or thread, once what was written around it is stored too. Without a connection, or on
 * a slow one, a message that is stored alone has to do.
 */
export const findInPlace = (
  context: ServerContext,
  id: string,
  { rid, tmid }: Place,
): Promise<MessageRecord | ThreadMessageRecord | ThreadRecord | null> =>
  tmid ? findInThread(context, id, { rid, tmid }) : findInRoom(context, id, rid);
