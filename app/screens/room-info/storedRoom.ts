import { Q } from '@nozbe/watermelondb';
import { useState } from 'react';
import { shallowEqual } from 'react-redux';

import { type SubscriptionRecord, useQuery, useRecord } from '@/database';
import { getUserRoles, isGranted } from '@/lib/roles';
import { useAppSelector } from '@/store';
import { getContext } from '@/sync/context';

/** The room as the user has it, at any time. */
export function useStoredRoom(rid: string) {
  const [context] = useState(getContext);
  const { rows } = useQuery(context?.database.get('subscriptions').query(Q.where('id', rid)));
  return { room: useRecord(rows?.[0]), isRead: rows !== undefined };
}

/** Tells what the user may do in a room, whose roles count too. In a room that is not stored, it is nothing. */
export function usePermissions(room: Pick<SubscriptionRecord, 'roles'> | undefined) {
  const permissions = useAppSelector((state) => state.permissions);
  const roles = useAppSelector(({ login, share }) => getUserRoles(login.user, share.user), shallowEqual);
  return (permission: string) =>
    room !== undefined && isGranted(permissions[permission], [...(room.roles ?? []), ...roles]);
}
