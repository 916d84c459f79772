/*
 * Gives the translated reason why a room takes no messages, or undefined when none applies. It
 * looks for the room's record in the local database, uses the room it was given while no record is
 * found, and runs the checks on whichever of the two it got.
 */
import { Q } from '@nozbe/watermelondb';

import { useIsGone, useQuery } from '@/database';
import i18n from '@/i18n';
import { getRoomTitle, isBlocked } from '@/lib/rooms';
import { explainLoss } from '@/screens/room/explainLoss';
import { useReadOnly } from '@/screens/room/isReadOnly';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';

import type { ShareParams } from './types';

const COLUMNS = ['archived', 'ro', 'muted', 'roles', 'blocked', 'blocker'];

/** Why nothing can be sent to a room now. */
export function useRefusal({ rid, room }: Pick<ShareParams, 'rid' | 'room'>): string | undefined {
  const subscriptions = getContext()?.database.get('subscriptions');
  const { rows } = useQuery(subscriptions?.query(Q.where('id', rid)), { columns: COLUMNS });
  // Whoever is let in again has it under a new record.
  const present = rows?.[0] ?? room;
  // Both hooks run ahead of the first return, since React needs the same hook calls on each
  // render.
  const isLost = useIsGone(present);
  const isReadOnly = useReadOnly(present);
  const name = useAppSelector((state) => getRoomTitle(room, state.settings, getUserSelector(state).username));
  // The order ranks the reasons: a room that is lost and also read-only gets the text about its
  // loss.
  if (isLost) return explainLoss(room.t, name);
  if (isBlocked(present)) return i18n.t('This_room_is_blocked');
  return isReadOnly ? i18n.t('This_room_is_read_only') : undefined;
}
