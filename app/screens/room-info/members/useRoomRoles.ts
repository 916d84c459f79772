import { useEffect, useState } from 'react';

import type { RoomType } from '@/client/operations/types';
import { logError } from '@/lib/log';
import { getContext } from '@/sync/context';

/** The roles that members hold in a room, by their ids. While they are loaded anew, the last ones stand. */
export function useRoomRoles(rid: string, t: RoomType | undefined, isWanted: boolean) {
  const [context] = useState(getContext);
  const [round, setRound] = useState(0);
  const [roles, setRoles] = useState<Record<string, string[]>>({});

  useEffect(() => {
    if (!context || !t || !isWanted) return;
    let isNewest = true;
    context.client
      .getRoomRoles(rid, t)
      .then((answer) => {
        if (isNewest) setRoles(Object.fromEntries(answer.roles.map(({ u, roles }) => [u._id, roles])));
      })
      .catch(logError);
    return () => {
      isNewest = false;
    };
  }, [context, rid, t, isWanted, round]);

  return { roles, reload: () => setRound((count) => count + 1) };
}
