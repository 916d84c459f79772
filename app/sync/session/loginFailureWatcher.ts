import { select, take, takeLatest } from 'typed-redux-saga';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { isCancelled } from '@/lib/cancelled';
import { isUnanswered } from '@/platform/failure';
import type { loginCancel, loginFailure, loginRequest, registerRequest } from '@/store/actions/login';
import { LOGIN } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';

import { isInactive, isUnauthorized, loginFailureText } from './loginRefusal';

function* tellFailure(request: ReturnType<typeof loginRequest | typeof registerRequest>) {
  // A stored session that resumes by itself is no login of the user's.
  if ('logoutOnError' in request && request.logoutOnError) return;
  const outcome = yield* take<ReturnType<typeof loginFailure | typeof loginCancel>>([
    LOGIN.FAILURE,
    LOGIN.CANCEL,
  ]);
  if (outcome.type === LOGIN.CANCEL || isCancelled(outcome.err)) return;
  // The login itself went through: what it waited for in vain is the live connection.
  const { isBlocked } = yield* select((state: RootState) => state.meteor);
  if (isBlocked && isUnanswered(outcome.err)) {
    showErrorAlert(i18n.t('Socket_blocked'), i18n.t('Oops'));
    return;
  }
  const refusal = isInactive(outcome.err) ? undefined : request.refusal;
  if (refusal === null && isUnauthorized(outcome.err)) return;
  showErrorAlert(refusal || loginFailureText(outcome.err) || i18n.t('Login_error'), i18n.t('Oops'));
}

/** Tells of each failed login once, whichever of the login screens it came from. */
export function* loginFailureWatcher() {
  yield* takeLatest([LOGIN.REQUEST, LOGIN.REGISTER_REQUEST], tellFailure);
}
