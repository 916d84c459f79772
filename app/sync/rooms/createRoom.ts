import { call, delay, put, race, select, take } from 'typed-redux-saga';

import i18n, { type TextKey } from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { Failure } from '@/platform/failure';
import type { AppAction } from '@/store/actions';
import { LOGIN } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import type { CreatedRoom, NewChannel, NewDiscussion } from '@/store/types';

import { getContext, isCurrent, type ServerContext } from '../context';
import { watchScreen } from '../watchScreen';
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
  request: NewChannel | NewDiscussion;
  create: (context: ServerContext) => Promise<CreatedRoom>;
  onSuccess: (room: CreatedRoom) => AppAction;
  onFailure: (error: unknown) => AppAction;
  /** A creation that was called off has failed too. */
  explain: (error: unknown) => string;
  /** Stands above that. */
  title?: TextKey;
  /** Says to whoever has left the form what it was about. */
  subject: [kind: TextKey, name: string];
};

/** Tells the store how a request ended, unless it follows a later one by now. */
function* report(request: Creation['request'], end: AppAction) {
  const isFollowed = yield* select(
    ({ createChannel, createDiscussion }: RootState) =>
      createChannel.request === request || createDiscussion.request === request,
  );
  if (isFollowed) yield* put(end);
}

/** Has the server make a room, and opens it for whoever still waits for it. */
export function* createRoom({ request, create, onSuccess, onFailure, explain, title, subject }: Creation) {
  const context = getContext();
  if (!context) return;
  const isAwaited = watchScreen();
  try {
    yield* call(waitForLogin);
    const room = yield* call(create, context);
    if (!room.rid) throw new Failure('Action_not_done', 'The server named no room');
    yield* call(() => storeNewRoom(context, readNewRoom(room)).catch(logError));
    yield* report(request, onSuccess(room));
    if (isAwaited()) yield* call(open, room);
  } catch (error) {
    logError(error);
    yield* report(request, onFailure(error));
    yield* delay(ALERT_AFTER);
    if (!isCurrent(context)) return;
    const [kind, name] = subject;
    showErrorAlert(explain(error), isAwaited() ? title && i18n.t(title) : `${i18n.t(kind)}: ${name}`);
  }
}
