import { call, delay, select } from 'typed-redux-saga';

import { leadAway } from '@/navigation/leadAway';
import { NavigationService } from '@/navigation/NavigationService';
import type { RootState } from '@/store/rootReducer';

import { isCurrent, type ServerContext } from '../context';
import { goRoom, type RoomItem } from '../rooms/goRoom';

const MOUNTING = 50;

const findPlace = () => {
  const { navigationRef } = NavigationService;
  const route = navigationRef.isReady() ? navigationRef.getCurrentRoute() : undefined;
  const { rid } = (route?.params ?? {}) as { rid?: string };
  // No room is open there, or only its place beside the list.
  const isFree = !route || route.name === 'RoomsListView' || (route.name === 'RoomView' && !rid);
  return { name: `${route?.key} ${rid}`, isFree };
};

/** Answers what tells later whether the user has gone on to something else, from which no late answer may take them. */
export function watchUser(): () => boolean {
  const { name } = findPlace();
  return () => {
    const place = findPlace();
    return !place.isFree && place.name !== name;
  };
}

/** Opens a room that was asked for from outside, as soon as there are screens. */
export function* showRoom(context: ServerContext, item: RoomItem, jumpToMessageId?: string) {
  while (isCurrent(context) && !NavigationService.isMounted('RoomView')) yield* delay(MOUNTING);
  if (!isCurrent(context)) return;
  leadAway();
  const open = yield* select((state: RootState) => state.room.rooms);
  if (!open.includes(item.rid ?? '')) NavigationService.navigate('RoomsListView');
  yield* call(goRoom, { item, jumpToMessageId });
}
