import type { NavigationState, PartialState } from '@react-navigation/native';

import type { RoomInFront } from '@/store/types';

type State = NavigationState | PartialState<NavigationState>;

/** It lies over the middle of a tablet's window, and leaves the room behind it in sight. */
const SHEET = 'ModalStackNavigator';

/** The room, or the thread of it, whose screen no other covers. */
export function findRoomInFront(state: State | undefined): RoomInFront | null {
  const upToFront = state?.routes.slice(0, (state.index ?? 0) + 1);
  const route = upToFront?.findLast(({ name }) => name !== SHEET);
  if (route?.state) return findRoomInFront(route.state);
  const { rid, tmid } = (route?.params ?? {}) as Partial<RoomInFront>;
  return route?.name === 'RoomView' && rid ? { rid, tmid } : null;
}
