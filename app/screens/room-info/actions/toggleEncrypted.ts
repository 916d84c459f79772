import { saveBatch, type SubscriptionRecord } from '@/database';
import { events, logError, logEvent } from '@/lib/log';
import type { ServerContext } from '@/sync/context';

/** The switch moves at once, and back when the server refuses. */
export async function toggleEncrypted({ client, database }: ServerContext, room: SubscriptionRecord) {
  logEvent(events.RA_TOGGLE_ENCRYPTED);
  const before = room.encrypted;
  const encrypted = !before;
  const write = (value: boolean | null) =>
    saveBatch(database, () => [room.prepareUpdate((row) => void (row.encrypted = value))]);
  try {
    await write(encrypted);
    const isSaved = await client.saveRoomSettings(room.rid, { encrypted }).then(
      ({ result }) => result === true,
      () => false,
    );
    if (!isSaved) await write(before);
  } catch (error) {
    logEvent(events.RA_TOGGLE_ENCRYPTED_F);
    logError(error);
  }
}
