import { call, delay, put, race, take } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import { inquiryFailure } from '@/store/actions/inquiry';
import { INQUIRY } from '@/store/actionTypes';

import { getContext, type ServerContext } from '../context';
import { leavesServer } from '../session/leavesServer';
import { offerRestart } from '../session/offerRestart';

const endsQueue = (action: { type: string }) => action.type === INQUIRY.RESET || leavesServer(action);

const AGAIN_AFTER = 10_000;

/**
 * Few users are agents, so its code is a download of its own. Visitors must not wait unseen because that failed once; after an
 * update it would fail each time.
 */
function* loadCode() {
  while (true) {
    try {
      return yield* call(() => import('./followQueue'));
    } catch (error) {
      if (yield* call(offerRestart)) throw error;
      logError(error);
      yield* delay(AGAIN_AFTER);
    }
  }
}

function* follow(context: ServerContext) {
  const { followQueue } = yield* loadCode();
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
