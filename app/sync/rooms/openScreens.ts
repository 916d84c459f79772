import { type NavigationState, type PartialState, StackActions } from '@react-navigation/native';

import { NavigationService } from '@/navigation/NavigationService';
import { withdrawQuestions } from '@/platform/alert';
import { store } from '@/store';

import type { ServerContext } from '../context';
import { goRoom, type RoomParams } from './goRoom';
import { getRoomSummary } from './lookups';

type State = NavigationState | PartialState<NavigationState>;
type Screen = { name: string; params?: { rid?: string }; /** The navigator it stands in. */ place?: string };

const collect = (state: State | undefined): Screen[] =>
  (state?.routes ?? []).flatMap(({ name, params, state: inner }) =>
    inner ? collect(inner) : [{ name, params: params as Screen['params'], place: state?.key }],
  );

/** The screens that are open and about one of the rooms. */
function findScreens(rids: string[]): Screen[] {
  const { navigationRef } = NavigationService;
  if (!navigationRef.isReady()) return [];
  return collect(navigationRef.getRootState()).filter(({ params }) => rids.includes(params?.rid ?? ''));
}

const isRoom = ({ name }: Screen) => name === 'RoomView';

/**
 * Takes the user away from rooms that are gone, back to the rooms list. Whoever has moved on to something else meanwhile
 * stays there. Answers whether a screen of theirs was open.
 */
export function leaveScreens(rids: string[]): boolean {
  const { navigationRef, navigate } = NavigationService;
  const screens = findScreens(rids);
  if (!screens.length) return false;
  // Whoever agreed now would only be told of a second failure.
  withdrawQuestions();
  navigate('RoomsListView');
  const room = store.getState().app.isMasterDetail && screens.find(isRoom);
  if (room) {
    // Beside the rooms list the room's screen stays, without a room and without the threads above it.
    navigationRef.dispatch({ ...StackActions.popToTop(), target: room.place });
    if (findScreens(rids).some(isRoom)) navigate('RoomView');
  }
  return true;
}

/** From the screens about a room back to the room itself. */
export function returnToRoom(rid: string) {
  const screens = findScreens([rid]);
  const room = screens.findLast(isRoom);
  if (room) NavigationService.navigate('RoomView', room.params as RoomParams);
  // It was looked at from elsewhere.
  else if (screens.length) NavigationService.navigate('RoomsListView');
}

/** Shows a message where it stands: in its room, or in the thread that it belongs to. */
export async function showMessage(context: ServerContext, rid: string, jumpToMessageId: string) {
  const room = findScreens([rid]).findLast(isRoom);
  if (room) NavigationService.navigate('RoomView', { ...room.params, jumpToMessageId });
  else await goRoom({ item: await getRoomSummary(context, rid), jumpToMessageId });
}
