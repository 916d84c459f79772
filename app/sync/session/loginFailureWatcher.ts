import { take, takeLatest } from 'typed-redux-saga';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { isCancelled } from '@/lib/cancelled';
import { errorText } from '@/lib/errorText';
import { LOGIN } from '@/store/actionTypes';
import type { loginFailure, loginRequest, registerRequest } from '@/store/actions/login';

/** A chat server's own reply says no more than that the login was wrong, and says it in English. */
const isRefusal = (error: unknown) => Object.keys(Object(Object(error).data)).length > 0;

function* tellFailure(request: ReturnType<typeof loginRequest | typeof registerRequest>) {
  // A stored session that resumes by itself is no login of the user's.
  if ('logoutOnError' in request && request.logoutOnError) return;
  const { err } = yield* take<ReturnType<typeof loginFailure>>(LOGIN.FAILURE);
  if (isCancelled(err)) return;
  const refusal = 'refusal' in request ? request.refusal : undefined;
  showErrorAlert(refusal || (!isRefusal(err) && errorText(err)) || i18n.t('Login_error'), i18n.t('Oops'));
}

/** Tells of each failed login once, whichever of the login screens it came from. */
export function* loginFailureWatcher() {
  yield* takeLatest([LOGIN.REQUEST, LOGIN.REGISTER_REQUEST], tellFailure);
}
