import { call, delay, put, race, select, take } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { Failure } from '@/platform/failure';
import type { AppAction } from '@/store/actions';
import { LOGIN } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import type { CreatedRoom } from '@/store/types';

import { getContext, isCurrent, type ServerContext } from '../context';
import { goRoom } from './goRoom';
import { storeNewRoom } from './storeRooms';

/** The form is covered while it waits. */
const LOGIN_LIMIT = 30_000;
/** Lets the form come back before it is talked about. */
const ALERT_AFTER = 300;

function* waitForLogin() {
  const isAuthenticated = yield* select((state: RootState) => state.login.isAuthenticated);
  if (isAuthenticated) return;
  const { isLate } = yield* race({ login: take(LOGIN.SUCCESS), isLate: delay(LOGIN_LIMIT) });
  if (isLate) throw new Failure('Network_failed', 'Nobody is logged in');
}

/** The rooms list comes to the front first, so that the way back from the room leads there and not to the form. */
function open(room: CreatedRoom) {
  NavigationService.navigate('RoomsListView');
  return goRoom({ item: room });
}

/** Whoever makes a room owns it, and may write in it also where others only read. */
const readNewRoom = (room: CreatedRoom) => ({
  _id: room.rid,
  ...room,
  ...(room.t !== 'd' && { roles: ['owner'] }),
});

type Creation = {
  create: (context: ServerContext) => Promise<CreatedRoom>;
  onSuccess: (room: CreatedRoom) => AppAction;
  onFailure: (error: unknown) => AppAction;
  /** A creation that was called off has failed too. */
  tellFailure: (error: unknown) => void;
};

/** Has the server make a room, and opens it. */
export function* createRoom({ create, onSuccess, onFailure, tellFailure }: Creation) {
  const context = getContext();
  if (!context) return;
  const form = NavigationService.routeNameRef.current;
  /** Whoever has left the form is not taken away from where they are. */
  const isAwaited = () => isCurrent(context) && NavigationService.routeNameRef.current === form;
  try {
    yield* call(waitForLogin);
    const room = yield* call(create, context);
    if (!room.rid) throw new Failure('Action_not_done', 'The server named no room');
    yield* call(() => storeNewRoom(context, readNewRoom(room)).catch(logError));
    yield* put(onSuccess(room));
    if (isAwaited()) yield* call(open, room);
  } catch (error) {
    logError(error);
    yield* put(onFailure(error));
    yield* delay(ALERT_AFTER);
    if (isCurrent(context)) tellFailure(error);
  }
}
