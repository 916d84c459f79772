import { Q } from '@nozbe/watermelondb';
import { useEffect, useMemo } from 'react';

import { DatabaseManager, type SubscriptionRecord, useQuery } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { useAppDispatch, useAppSelector } from '@/store';
import { updateUnreadNumber } from '@/store/actions/unread';
import { getUserSelector } from '@/store/selectors';

import { countUnread, shareOut, type Tabs } from './roomTabs';
import { useOpenRooms } from './useOpenRooms';

const READING_FAILED = '服务器压力过大\n请耐心等候';

const NO_ROLES: string[] = [];

type Rooms = {
  /** Undefined until the first stored rooms have been read. */
  tabs?: Tabs<SubscriptionRecord>;
  /** The tabs lack rooms that are still being read. */
  isPartial: boolean;
  /** The server has told all its rooms once. Those that are there before came one by one. */
  isComplete: boolean;
};

/** The user's open rooms by tab. Keeps the store's unread counts. */
export function useRooms(): Rooms {
  const dispatch = useAppDispatch();
  const server = useAppSelector((state) => state.server.server);
  const roles = useAppSelector((state) => getUserSelector(state).roles) ?? NO_ROLES;
  const { rooms, isPartial, error } = useOpenRooms(server);
  const { rows: servers } = useQuery(DatabaseManager.servers.get('servers').query(Q.where('id', server)), {
    columns: ['rooms_updated_at'],
  });

  const tabs = useMemo(() => rooms && shareOut(rooms, roles), [rooms, roles]);
  useEffect(() => {
    if (tabs && !isPartial) dispatch(updateUnreadNumber(countUnread(tabs)));
  }, [tabs, isPartial, dispatch]);
  useEffect(() => {
    if (error) AppEventEmitter.emit('Toast', { message: READING_FAILED });
  }, [error]);

  return { tabs, isPartial, isComplete: !!servers?.[0]?.roomsUpdatedAt };
}
