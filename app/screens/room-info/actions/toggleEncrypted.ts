/*
 * Switches a room's encryption through changeAtOnce; ask resolves to true only if the server's
 * result is strictly true, not merely truthy.
 */
import type { SubscriptionRecord } from '@/database';
import type { ServerContext } from '@/sync/context';
import { changeAtOnce } from '@/sync/rooms/changeField';

export const toggleEncrypted = (context: ServerContext, room: SubscriptionRecord, encrypted: boolean) =>
  changeAtOnce(context, room, {
    field: 'encrypted',
    value: encrypted,
    event: 'RA_TOGGLE_ENCRYPTED',
    ask: async () => (await context.client.saveRoomSettings(room.rid, { encrypted })).result === true,
  });
