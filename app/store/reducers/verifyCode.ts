/*
 * Follows one request for a code from its start to its reply. A request builds the state anew,
 * while success and failure both merge their reply into it and end the fetching.
 */
import type { AppAction } from '../actions';
import { VERIFYCODE } from '../actionTypes';
import type { SendCodeResult } from '../types';

type State = {
  isFetching: boolean;
  isCodeSended: boolean;
  sendCodeResult?: SendCodeResult;
  error: null;
};

const initialState: State = {
  isFetching: false,
  isCodeSended: false,
  sendCodeResult: {},
  error: null,
};

export default function verifyCode(state = initialState, action: AppAction): State {
  switch (action.type) {
    case VERIFYCODE.REQUEST_CODE:
      // Without the old reply, the next one shows as a change even when it is equal.
      return { isFetching: true, isCodeSended: false, error: null };
    case VERIFYCODE.REQUEST_CODE_SUCCESS:
      return { ...state, isFetching: false, isCodeSended: true, sendCodeResult: action.result };
    // What went wrong is told by the reply in `sendCodeResult`, since `error` stays null here too.
    case VERIFYCODE.REQUEST_CODE_FAILURE:
      return { ...state, isFetching: false, isCodeSended: false, sendCodeResult: action.result };
    default:
      return state;
  }
}
