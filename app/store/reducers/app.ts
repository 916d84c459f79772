/*
 * Holds which root the app shows, whether it is ready, its layout flag and whether it is in the
 * foreground. INIT lowers `ready` and leaves the root standing until the next START.
 */
import type { AppAction } from '../actions';
import type { Root } from '../actions/app';
import { APP, APP_STATE } from '../actionTypes';

type State = {
  root: Root | null;
  isMasterDetail: boolean;
  text?: string | null;
  ready: boolean;
  /**
   * Moves together with `background`, as its opposite. While the app is merely 'inactive' no
   * action comes, and both keep their values.
   */
  foreground: boolean;
  background: boolean;
};

const initialState: State = {
  root: null,
  isMasterDetail: false,
  text: null,
  ready: false,
  foreground: true,
  background: false,
};

export default function app(state = initialState, action: AppAction): State {
  switch (action.type) {
    case APP.START:
      // The text belongs to this start: the earlier one does not outlive it.
      return { ...state, root: action.root, text: action.text };
    case APP.INIT:
      return { ...state, ready: false };
    case APP.READY:
      return { ...state, ready: true };
    case APP.SET_MASTER_DETAIL:
      return { ...state, isMasterDetail: action.isMasterDetail };
    case APP_STATE.FOREGROUND:
      return { ...state, foreground: true, background: false };
    case APP_STATE.BACKGROUND:
      return { ...state, foreground: false, background: true };
    default:
      return state;
  }
}
