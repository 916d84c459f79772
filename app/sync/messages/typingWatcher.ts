/*
 * Tells the server that the user types, through the client of the current context, and takes that
 * back after five seconds unless another action comes first.
 */
import { call, delay, select, take, takeLatest } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import type { userTyping } from '@/store/actions/room';
import { LOGIN, ROOM } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';

import { getContext } from '../context';

/** For whoever stops typing without a word. */
const LIMIT = 5000;

function* handleTyping({ rid, status }: ReturnType<typeof userTyping>) {
  try {
    const isAuthenticated = yield* select((state: RootState) => state.login.isAuthenticated);
    if (!isAuthenticated) yield* take(LOGIN.SUCCESS);
    // Looked up only after the wait for the login, as there may be none before it.
    const context = getContext();
    if (!context) return;
    yield* call(context.client.emitTyping, rid, status);
    if (!status) return;
    // `takeLatest` cancels this wait at the next action: typing at 0 s and again at 3 s ends at 8
    // s.
    yield* delay(LIMIT);
    yield* call(context.client.emitTyping, rid, false);
  } catch (error) {
    logError(error);
  }
}

/** Tells the others in a room that the user types. */
export function* typingWatcher() {
  yield* takeLatest(ROOM.USER_TYPING, handleTyping);
}
