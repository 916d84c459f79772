import { getUserRoles, isGranted } from '@/lib/roles';
import { type RootState, useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';

type Room = {
  archived?: boolean | null;
  muted?: string[] | null;
  ro?: boolean | null;
  /** The user's in this room; unknown where the user is no member. */
  roles?: string[] | null;
};

type Writer = {
  username?: string;
  /** Held everywhere. */
  roles: string[];
  /** The roles that may write in rooms for reading. */
  postReadonly?: string[];
};

/** Whether the user may not write in a room. */
export function isReadOnly(room: Room, { username, roles, postReadonly }: Writer): boolean {
  if (room.archived) return true;
  if (username && room.muted?.includes(username)) return true;
  return Boolean(room.ro) && !isGranted(postReadonly, [...roles, ...(room.roles ?? [])]);
}

export function selectReadOnly(state: RootState, room: Room): boolean {
  const { username } = getUserSelector(state);
  const roles = getUserRoles(state.login.user, state.share.user);
  return isReadOnly(room, { username, roles, postReadonly: state.permissions['post-readonly'] });
}

export const useReadOnly = (room: Room): boolean => useAppSelector((state) => selectReadOnly(state, room));
