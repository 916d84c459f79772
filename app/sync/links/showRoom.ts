import { call, delay, select } from 'typed-redux-saga';

import { NavigationService } from '@/navigation/NavigationService';
import type { RootState } from '@/store/rootReducer';

import { isCurrent, type ServerContext } from '../context';
import { goRoom, type RoomItem } from '../rooms/goRoom';

const MOUNTING = 50;

/** Opens a room that was asked for from outside, as soon as there are screens. */
export function* showRoom(context: ServerContext, item: RoomItem, jumpToMessageId?: string) {
  while (isCurrent(context) && !NavigationService.isMounted('RoomView')) yield* delay(MOUNTING);
  if (!isCurrent(context)) return;
  const [open] = yield* select((state: RootState) => state.room.rooms);
  if (open !== item.rid) NavigationService.navigate('RoomsListView');
  yield* call(goRoom, { item, jumpToMessageId });
}
