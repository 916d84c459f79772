import { Q } from '@nozbe/watermelondb';
import { useEffect, useRef, useState } from 'react';

import { useQuery } from '@/database';
import { getContext } from '@/sync/context';

/** The server writes a message of one of these types whenever somebody comes into a room or leaves it. */
const COMING_AND_GOING = ['au', 'uj', 'ut', 'ru', 'ul'];

/** Hears that a room's members have changed. The room itself is still open below, and stores what the server tells. */
export function useMembershipNews(rid: string, onChange: () => void) {
  const [context] = useState(getContext);
  const { rows } = useQuery(
    context?.database
      .get('messages')
      .query(Q.where('rid', rid), Q.where('t', Q.oneOf(COMING_AND_GOING)), Q.sortBy('ts', Q.desc), Q.take(1)),
  );
  const latest = rows && (rows[0]?.id ?? '');
  const known = useRef<string>(undefined);

  useEffect(() => {
    if (latest === known.current) return;
    if (known.current !== undefined) onChange();
    known.current = latest;
  }, [latest, onChange]);
}
