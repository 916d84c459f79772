import { call, put, takeEvery } from 'typed-redux-saga';

import { requestCodeFailure, requestCodeSuccess, type requestCode } from '@/store/actions/verifyCode';
import { VERIFYCODE } from '@/store/actionTypes';

import { isCurrent } from '../context';
import { enteredContext } from './enteredContext';

function* sendCode({ mobile }: ReturnType<typeof requestCode>) {
  try {
    const context = yield* enteredContext();
    const reply = yield* call(context.client.sendCode, mobile);
    if (!isCurrent(context)) return;
    yield* put(reply.success ? requestCodeSuccess(reply) : requestCodeFailure(reply));
  } catch (error) {
    yield* put(requestCodeFailure({ result: error }));
  }
}

/** Has codes sent by text message. Requests run side by side and none is called off. */
export function* verifyCodeWatcher() {
  yield* takeEvery(VERIFYCODE.REQUEST_CODE, sendCode);
}
