import type { NavigationState } from '@react-navigation/native';

import { leadAway } from '@/navigation/leadAway';
import { NavigationService } from '@/navigation/NavigationService';

import type { ServerContext } from '../context';
import { watchScreen } from '../watchScreen';
import { goRoom, type RoomParams } from './goRoom';
import { getRoomSummary } from './lookups';

type Screen = NavigationState['routes'][number] & { params?: { rid?: string; tmid?: string } };

const isStack = ({ type }: NavigationState) => type === 'stack';
const isRoom = ({ name }: Screen) => name === 'RoomView';

/** The navigators that are mounted, from the outermost in. */
const findNavigators = (state: NavigationState | undefined): NavigationState[] =>
  state?.key
    ? [state, ...state.routes.flatMap((route) => findNavigators(route.state as NavigationState | undefined))]
    : [];

function getStacks(): NavigationState[] {
  const { navigationRef } = NavigationService;
  return navigationRef.isReady() ? findNavigators(navigationRef.getRootState()).filter(isStack) : [];
}

/** Of the screens of a stack, those that are not about any of the rooms. What opened above one belongs to it. */
function withoutRooms({ routes }: NavigationState, rids: string[]): Screen[] {
  let isGone = false;
  return (routes as Screen[]).filter(({ name, params, state }) => {
    // Files that wait to be sent are their user's own, who may be let in again. Their screen says why they can't go now.
    if (name === 'ShareView') return true;
    const rid = state ? undefined : params?.rid;
    if (rid) isGone = rids.includes(rid);
    return !isGone;
  });
}

/** The place of a room beside the rooms list, which stays when its room goes. */
const toPlace = ({ key, name }: Screen): Screen => ({ key, name });

/**
 * Takes away the screens of rooms that are gone. Whoever is at something else stays there, with what they were asked. Answers
 * whether a screen was open.
 */
export function leaveScreens(rids: string[]): boolean {
  const { findPlace, keepScreens } = NavigationService;
  const keys = getStacks().map(({ key }) => key);
  if (!keys.length) return false;
  const before = findPlace();
  const emptied = new Set<string>();
  let wasOpen = false;
  // From the innermost out, since a sheet goes with its last screen. Each is read as the one before has left it.
  for (const key of keys.reverse()) {
    const stack = getStacks().find((each) => each.key === key);
    if (!stack) continue;
    const kept = withoutRooms(stack, rids).filter(({ state }) => !emptied.has(state?.key ?? ''));
    if (kept.length === stack.routes.length) continue;
    wasOpen = true;
    const [first] = stack.routes as Screen[];
    if (kept.length) keepScreens(stack, kept);
    else if (first && isRoom(first)) keepScreens(stack, [toPlace(first)]);
    else emptied.add(stack.key);
  }
  // Whoever agreed now would only be told of a second failure.
  if (findPlace() !== before) leadAway();
  return wasOpen;
}

/** Shows the room's own screen again, without what lies over it. Answers whether there is one. */
function uncoverRoom(rid: string, params: Partial<RoomParams> = {}): boolean {
  const { keepScreens, navigate } = NavigationService;
  for (const stack of getStacks()) {
    const index = (stack.routes as Screen[]).findLastIndex(
      (screen) => isRoom(screen) && screen.params?.rid === rid && !screen.params.tmid,
    );
    const room = stack.routes[index];
    if (!room) continue;
    if (index < stack.index) keepScreens(stack, stack.routes.slice(0, index + 1));
    navigate('RoomView', { ...(room.params as RoomParams), ...params });
    return true;
  }
  return false;
}

/** From the screens about a room back to the room itself. */
export function returnToRoom(rid: string) {
  // It may have been looked at from elsewhere.
  const isAbout = ({ params }: Screen) => params?.rid === rid;
  if (!uncoverRoom(rid) && getStacks().some(({ routes }) => (routes as Screen[]).some(isAbout))) {
    NavigationService.navigate('RoomsListView');
  }
}

/** Shows a message where it stands: in its room, or in the thread that it belongs to. */
export async function showMessage(context: ServerContext, rid: string, jumpToMessageId: string) {
  if (uncoverRoom(rid, { jumpToMessageId })) return;
  const isAwaited = watchScreen();
  const item = await getRoomSummary(context, rid);
  if (isAwaited()) await goRoom({ item, jumpToMessageId });
}
