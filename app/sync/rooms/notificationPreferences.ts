import { saveBatch, type SubscriptionRecord } from '@/database';
import { findEvent, logError, logEvent } from '@/lib/log';
import { inOrder } from '@/platform/inOrder';

import type { ServerContext } from '../context';

/** How a room notifies the user, by the fields of its record. */
export type NotificationField =
  | 'disableNotifications'
  | 'muteGroupMentions'
  | 'hideUnreadStatus'
  | 'desktopNotifications'
  | 'mobilePushNotifications'
  | 'audioNotifications'
  | 'audioNotificationValue'
  | 'desktopNotificationDuration'
  | 'emailNotifications';
type Value = string | number | boolean | null;

const toRequest = (value: Value) => (typeof value === 'boolean' ? String(Number(value)) : String(value));

type Pending = {
  count: number;
  /** What the server has. */
  accepted: Value;
  inTurn: ReturnType<typeof inOrder>;
};

/** Changes that the server has yet to answer, by what they change. */
const allPending = new Map<string, Pending>();

/**
 * Changes how a room notifies the user. It holds at once; what the server does not take is undone, unless the user has
 * changed it again meanwhile.
 */
export async function saveNotificationPreference(
  { server, client, database }: ServerContext,
  room: SubscriptionRecord,
  field: NotificationField,
  value: Value,
) {
  const event = `NP_${field.toUpperCase()}`;
  const write = (next: Value) =>
    saveBatch(database, () => [room.prepareUpdate((row) => void Object.assign(row, { [field]: next }))]);

  logEvent(findEvent(event));
  const key = [server, room.id, field].join();
  const pending = allPending.get(key) ?? { count: 0, accepted: room[field], inTurn: inOrder() };
  allPending.set(key, pending);
  pending.count++;
  try {
    await write(value);
    const isTaken = await pending.inTurn(() =>
      client.saveNotificationSettings(room.id, { [field]: toRequest(value) }).then(
        () => true,
        () => false,
      ),
    );
    if (isTaken) pending.accepted = value;
    else if (pending.count === 1) await write(pending.accepted);
  } catch (error) {
    logEvent(findEvent(`${event}_F`));
    logError(error);
  } finally {
    pending.count--;
    if (!pending.count) allPending.delete(key);
  }
}
