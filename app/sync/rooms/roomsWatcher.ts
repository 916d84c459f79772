import { Q } from '@nozbe/watermelondb';
import { call, delay, fork, put, race, select, take } from 'typed-redux-saga';

import { DatabaseManager, saveBatch } from '@/database';
import { Cancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { TEAMS_MIGRATION_KEY } from '@/lib/storageKeys';
import { roomsFailure, roomsRefresh, roomsRequest, roomsSuccess } from '@/store/actions/rooms';
import { APP_STATE, ROOMS } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';

import { getContext, isCurrent, type ServerContext } from '../context';
import { leavesServer } from '../session/leavesServer';
import { findServerRecord } from '../session/storedSession';
import { startUserStream } from '../streams/userStream';
import { unlessToCome } from '../syncTime';
import { completeRooms } from './completeRooms';
import { getHeardNow } from './heardNow';
import { getHeardRooms } from './heardRooms';
import { downloadRooms, endDownload } from './roomsDownload';
import { findIncomplete, storeRooms } from './storeRooms';
import { trustAnew } from './trustAnew';

export const TIMINGS = {
  /** For a load. Each that takes longer gives the next one twice the time: the line may be slow, or the answer lost. */
  limit: 30_000,
  /** From a load that failed or took too long to the next. */
  pause: 10_000,
  /** For the live stream to begin. One that begins later has the rooms loaded once more. */
  hearing: 2000,
};

type Request = ReturnType<typeof roomsRequest>;

async function storeTime(context: ServerContext, syncTime: Date) {
  const record = await findServerRecord(context.server);
  await saveBatch(DatabaseManager.servers, () => [
    isCurrent(context) && record?.prepareUpdate((row) => void (row.roomsUpdatedAt = syncTime)),
  ]);
}

/**
 * Brings the stored rooms up to date with the server, as it was when the live stream had begun that often. Answers how
 * often it had: the rooms may have been on their way for longer.
 */
function* loadRooms(context: ServerContext, allData: boolean, renewals: number): Generator<any, number, any> {
  const fullLoadKey = context.server + TEAMS_MIGRATION_KEY;
  const wasLoaded = yield* call(PreferenceStore.getBoolAsync, fullLoadKey);
  const record = yield* call(findServerRecord, context.server);
  // What was stored may have been lost since, and would not be told again as a change.
  const [anyRoom] = yield* call(() => context.database.get('subscriptions').query(Q.take(1)).fetchIds());
  const since = !allData && wasLoaded && anyRoom ? unlessToCome(context, record?.roomsUpdatedAt) : null;

  const download = downloadRooms(context, since, renewals);
  const answer = yield* call(() => download.answer);
  const heard = getHeardRooms(context);
  const changes = answer(heard.sinceLoad);
  if (changes.isRestored) {
    endDownload(context, download);
    yield* call(trustAnew, context);
    return yield* call(loadRooms, context, true, renewals);
  }
  heard.store();
  const { server, room } = yield* select((state: RootState) => state);
  yield* call(storeRooms, context, changes, { version: server.version, openRooms: room.rooms });
  heard.noteList();
  findIncomplete(context)
    .then((rids) => completeRooms(context, rids))
    .catch(logError);
  // Where nothing has a date there is nothing to miss; yet it is known from now on that the list is complete.
  const { syncTime = new Date(0) } = changes;
  yield* call(() => storeTime(context, syncTime).catch(logError));
  if (!wasLoaded) yield* call(PreferenceStore.setBoolAsync, fullLoadKey, true);
  endDownload(context, download);
  return download.renewals;
}

/** Answers whether they are up to date now. */
function* handleRoomsRequest({ params }: Request) {
  try {
    const context = getContext();
    if (!context) throw new Cancelled();
    if (params.allData) yield* put(roomsRefresh());
    const stream = startUserStream(context);
    // What is told from then on can't fall between the load and the stream.
    yield* race([call(() => stream.isHeard), delay(TIMINGS.hearing)]);
    let { allData } = params;
    let renewals;
    let isPresent;
    do {
      isPresent = getHeardNow(context).expectList();
      renewals = yield* call(loadRooms, context, allData, stream.renewals);
      // After all of them, what has changed since will do.
      allData = false;
    } while (renewals !== stream.renewals || !isPresent());
    yield* put(roomsSuccess());
    return true;
  } catch (error) {
    yield* put(roomsFailure(error));
    logError(error);
    return false;
  }
}

/** Asks again for a load that failed or was cut off, once the app is in front, unless somebody else does before. */
function* askAgain({ params }: Request) {
  const { isDue } = yield* race({
    isDue: call(function* () {
      const isInFront = yield* select((state: RootState) => state.app.foreground);
      yield* isInFront ? delay(TIMINGS.pause) : take(APP_STATE.FOREGROUND);
      return true;
    }),
    isSettled: take((action: { type: string }) => action.type === ROOMS.REQUEST || leavesServer(action)),
  });
  if (isDue) yield* put(roomsRequest(params));
}

/** Loads the rooms when asked to. Further requests meanwhile are answered by the load under way. */
export function* roomsWatcher() {
  let { limit } = TIMINGS;
  while (true) {
    const request = yield* take<Request>(ROOMS.REQUEST);
    const isAuthenticated = yield* select((state: RootState) => state.login.isAuthenticated);
    if (!isAuthenticated) {
      // The login asks again.
      yield* put(roomsFailure(new Cancelled()));
      continue;
    }
    const { isLoaded, isLeft, isLate } = yield* race({
      isLoaded: call(handleRoomsRequest, request),
      isLeft: take(leavesServer),
      isPaused: take(APP_STATE.BACKGROUND),
      isLate: delay(limit),
    });
    if (isLate) limit *= 2;
    else if (isLoaded || isLeft) ({ limit } = TIMINGS);
    if (isLoaded) continue;
    if (isLoaded === undefined) yield* put(roomsFailure(new Cancelled()));
    if (!isLeft) yield* fork(askAgain, request);
  }
}
