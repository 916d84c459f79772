import { call, put, takeEvery } from 'typed-redux-saga';

import { VERIFYCODE } from '@/store/actionTypes';
import { requestCodeFailure, requestCodeSuccess, type requestCode } from '@/store/actions/verifyCode';

import { getContext, isCurrent } from '../context';

function* sendCode({ mobile }: ReturnType<typeof requestCode>) {
  const context = getContext();
  try {
    if (!context) throw new Error('No server to ask for a code');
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
