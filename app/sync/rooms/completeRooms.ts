import { isCancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { store } from '@/store';

import { isCurrent, type ServerContext } from '../context';
import { untilAnswered } from '../untilAnswered';
import { askRoom } from './lookups';
import { completeRoom } from './storeRooms';
import type { RoomPayload } from './types';

/**
 * Asks for rooms of which only the user's part is stored. The server tells of the two apart from each other, and of one that
 * the user comes back to after long only that part has changed. Never fails.
 */
export async function completeRooms(context: ServerContext, rids: string[]): Promise<void> {
  for (const rid of rids) {
    try {
      const { room } = await untilAnswered(context, `room ${rid}`, () => askRoom(context, rid));
      if (!isCurrent(context)) return;
      const { server, room: shown } = store.getState();
      await completeRoom(context, room as RoomPayload, { version: server.version, openRooms: shown.rooms });
    } catch (error) {
      if (!isCancelled(error)) logError(error);
    }
  }
}
