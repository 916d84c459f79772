import { Q } from '@nozbe/watermelondb';
import { useEffect, useEffectEvent, useState } from 'react';

import type { ServerRoom } from '@/client/operations/types';
import { type SubscriptionRecord, useQuery } from '@/database';
import { logError } from '@/lib/log';
import type { RoomType } from '@/lib/rooms';
import { useAppSelector } from '@/store';
import { isCurrent, type ServerContext } from '@/sync/context';
import type { RoomParams } from '@/sync/rooms/goRoom';

/** What the screen draws of the room. */
const COLUMNS = [
  't',
  'name',
  'fname',
  'ro',
  'archived',
  'blocked',
  'blocker',
  'broadcast',
  'muted',
  'ignored',
  'roles',
  'sys_mes',
  'announcement',
  'banner_closed',
  'tunread',
  'tunread_user',
  'tunread_group',
  'auto_translate',
  'auto_translate_language',
  'encrypted',
  'e2e_key',
];

type Room = Partial<SubscriptionRecord> & { rid: string };

/** The room as the user has it; for one that the user only looks into, as the server describes it. */
export function useRoom(
  context: ServerContext,
  params: RoomParams & { rid: string },
  describe: (room: ServerRoom) => void,
) {
  const { rid, tmid } = params;
  const isAuthenticated = useAppSelector((state) => state.login.isAuthenticated);
  const { rows } = useQuery(context.database.get('subscriptions').query(Q.where('id', rid)), {
    columns: COLUMNS,
  });
  const stored = rows?.[0];
  const [hasJoined, setJoined] = useState(false);

  const known = {
    t: tmid ? undefined : params.t,
    name: params.name,
    ...params.room,
    ...params.described,
    rid,
  } as Room;
  const room = stored ?? known;
  const type = (room.t ?? 'c') as RoomType;
  // Nobody joins a conversation between two: it is there, and the user's record of it follows.
  const isMember = !rows || Boolean(stored) || hasJoined || type === 'd';

  const onDescribed = useEffectEvent(describe);
  useEffect(() => {
    if (isMember || !isAuthenticated) return;
    let isShown = true;
    context.client
      .getRoomInfo(rid)
      .then(({ room }) => isShown && isCurrent(context) && onDescribed(room))
      .catch(logError);
    return () => {
      isShown = false;
    };
  }, [context, rid, isMember, isAuthenticated]);

  return { stored, room, type, isMember, onJoin: () => setJoined(true) };
}
