import type { NavigationState, PartialState } from '@react-navigation/native';

import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';

type State = NavigationState | PartialState<NavigationState>;
type Screen = { name: string; rid?: string };

/** The screens that are open, each with the room it is about. */
function findScreens(state: State | undefined): Screen[] {
  if (!state) return [];
  return state.routes.flatMap(({ name, params, state: inner }) =>
    inner ? findScreens(inner) : [{ name, rid: (params as { rid?: string } | undefined)?.rid }],
  );
}

/**
 * Takes the user away from rooms that are gone, back to the rooms list. Who has moved on to something else meanwhile
 * stays there. Answers whether a screen of theirs was open.
 */
export function leaveScreens(rids: string[]): boolean {
  const { navigationRef, navigate } = NavigationService;
  if (!navigationRef.isReady()) return false;
  const screens = findScreens(navigationRef.getRootState()).filter(({ rid }) => rid && rids.includes(rid));
  if (!screens.length) return false;
  navigate('RoomsListView');
  // Beside the rooms list the room's screen stays, without a room.
  const isInColumn = store.getState().app.isMasterDetail && screens.some(({ name }) => name === 'RoomView');
  if (isInColumn) navigate('RoomView');
  return true;
}
