import type { MessageRecord, ThreadMessageRecord, ThreadRecord } from '@/database';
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

async function findInRoom(context: ServerContext, id: string, rid: string) {
  const stored = await getMessageById(context, id);
  if (stored && (await areNeighboursStored(context, rid, stored))) return stored;
  const load = () => loadSurroundingMessages(context, { rid, messageId: id });
  if (!stored) await load();
  else {
    const loadLate = async () => {
      await awaitLogin();
      await load();
    };
    // Reported where it fails. The message itself is there.
    const loading = untilAnswered(context, `around a message of ${rid}`, loadLate).catch(() => {});
    const { connected, connecting } = store.getState().meteor;
    const patience = connected || connecting ? PATIENCE : 0;
    await Promise.race([loading, new Promise((resolve) => setTimeout(resolve, patience))]);
  }
  return getMessageById(context, id);
}

async function findInThread(context: ServerContext, id: string, { rid, tmid }: Required<Place>) {
  const isHead = id === tmid;
  const look = async () =>
    isHead
      ? ((await getMessageById(context, id)) ?? getThreadById(context, id))
      : getThreadMessageById(context, id);
  const stored = await look();
  if (stored) return stored;
  if (isHead) await getThreadName(context, rid, tmid, id);
  else await loadThreadMessages(context, { rid, tmid });
  return look();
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
