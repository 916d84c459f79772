import { saveBatch, type SubscriptionRecord } from '@/database';
import { findEvent, logError, logEvent } from '@/lib/log';
import { inOrder } from '@/platform/inOrder';

import type { ServerContext } from '../context';
import { askForChange, getHeardRooms } from './heardRooms';
import { doubtStored } from './outdated';
import { getPendingFields } from './pendingFields';
import { changeRoom, inTurn } from './storeRooms';

/**
 * Changes a room here once the server has agreed, and fails where it refuses. Answers whether that could be stored. What the
 * server has told of the room meanwhile is newer, and stays.
 */
export async function changeWhenAgreed(
  context: ServerContext,
  rid: string,
  ask: () => Promise<unknown>,
  change: (room: SubscriptionRecord) => void,
): Promise<boolean> {
  const isLatest = await askForChange(context, ask);
  try {
    await changeRoom(context, rid, change, isLatest);
    return true;
  } catch (error) {
    logError(error);
    return false;
  }
}

/** How long after its answer the server may tell of a change. */
const NEWS_WITHIN = 2000;

type Change<Field> = {
  field: Field;
  value: unknown;
  /** Analytics know its failure by the same name with "_F". */
  event: string;
  /** Answers whether the server agrees. */
  ask: () => Promise<boolean>;
};

/**
 * Changes a field of a room at once, for switches that follow the finger. Once the server has answered the last of several
 * changes, the field has what the server has. Answers whether it agreed to this one; never fails.
 */
export async function changeAtOnce(
  context: ServerContext,
  room: SubscriptionRecord,
  { field, value, event, ask }: Change<keyof SubscriptionRecord>,
): Promise<boolean> {
  const { database } = context;
  const show = (next: unknown) =>
    saveBatch(database, () => [room.prepareUpdate((row) => void Object.assign(row, { [field]: next }))]);

  logEvent(findEvent(event));
  const all = getPendingFields(database);
  const key = [room.id, field].join();
  const choice = { value };
  const pending = all.get(key) ?? {
    rid: room.id,
    field,
    choice,
    accepted: room[field],
    told: 0,
    inTurn: inOrder(),
  };
  pending.choice = choice;
  all.set(key, pending);
  try {
    await show(value);
    const { isAgreed, told } = await pending.inTurn(async () => {
      const { told } = pending;
      return { isAgreed: await ask().catch(() => false), told };
    });
    // What has been heard by now is no older than the answer.
    getHeardRooms(context).store();
    const isConfirmed = await inTurn(context, async () => {
      if (pending.told !== told) return pending.accepted === value;
      if (isAgreed) pending.accepted = value;
      return false;
    });
    // News from before the change may have come during the call, or come yet, ahead of its own.
    if (isAgreed && !isConfirmed && pending.choice === choice) {
      await new Promise<void>((resolve) => {
        pending.onConfirmed = resolve;
        setTimeout(resolve, NEWS_WITHIN);
      });
    }
    await inTurn(context, async () => {
      if (pending.choice === choice) await show(pending.accepted);
      // The server may have changed it, and only its answer be lost.
      if (!isAgreed) doubtStored(context, room.id);
    });
    return isAgreed;
  } catch (error) {
    logEvent(findEvent(`${event}_F`));
    logError(error);
    return false;
  } finally {
    if (pending.choice === choice) all.delete(key);
  }
}
