import { call, put, race, take } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import { inquiryFailure } from '@/store/actions/inquiry';
import { INQUIRY } from '@/store/actionTypes';

import { getContext, type ServerContext } from '../context';
import { leavesServer } from '../session/leavesServer';

const endsQueue = (action: { type: string }) => action.type === INQUIRY.RESET || leavesServer(action);

function* follow(context: ServerContext) {
  // Few users are agents.
  const { followQueue } = yield* call(() => import('./followQueue'));
  yield* followQueue(context);
}

/** Keeps the queue of waiting visitors for as long as the user is available to them. */
export function* inquiryWatcher() {
  while (true) {
    yield* take(INQUIRY.REQUEST);
    const context = getContext();
    if (!context) continue;
    try {
      yield* race({ following: call(follow, context), ended: take(endsQueue) });
    } catch (error) {
      logError(error);
      yield* put(inquiryFailure(error));
    }
  }
}
