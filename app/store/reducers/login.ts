/*
 * Tracks the session: who the user is, whether a login is under way and how the last one ended. A
 * request lowers `isAuthenticated` and clears the old error, then success or failure settles the
 * outcome. `isLocalAuthenticated` stands apart from this and outlasts a logout.
 */
import { isBusy, refusalStatus } from '@/platform/refusal';

import type { AppAction } from '../actions';
import { APP, LOGIN, LOGOUT, SERVER, USER } from '../actionTypes';
import type { LoginServices, User } from '../types';

type State = {
  isLocalAuthenticated: boolean;
  /**
   * May be false while `user` is still filled, as after LOGIN.LEFT, so a filled `user` is no proof
   * of a session.
   */
  isAuthenticated: boolean;
  isFetching: boolean;
  /** The server had too much to do for the last login that it answered. */
  isServerBusy: boolean;
  user: Partial<User>;
  error: unknown;
  services: LoginServices;
  /**
   * Undefined until a login is tried, and again after APP.INIT or LOGOUT.
   */
  failure?: boolean;
};

const initialState: State = {
  isLocalAuthenticated: true,
  isAuthenticated: false,
  isFetching: false,
  isServerBusy: false,
  user: {},
  error: {},
  services: {},
};

export default function login(state = initialState, action: AppAction): State {
  switch (action.type) {
    case APP.INIT:
    case LOGOUT:
      // Whoever has not passed the screen lock must still do so.
      return { ...initialState, isLocalAuthenticated: state.isLocalAuthenticated };
    case SERVER.SELECT_REQUEST:
      // Nobody is logged in on the other server yet.
      return action.changeServer ? { ...state, isAuthenticated: false } : state;
    case LOGIN.LEFT:
      return { ...state, isAuthenticated: false };
    case LOGIN.REQUEST:
    case LOGIN.REGISTER_REQUEST:
      return { ...state, isFetching: true, isAuthenticated: false, failure: false, error: {} };
    case LOGIN.SUCCESS:
      return {
        ...state,
        isFetching: false,
        isAuthenticated: true,
        isServerBusy: false,
        user: action.user,
        failure: false,
        error: {},
      };
    case LOGIN.FAILURE:
      // `isServerBusy` is worked out anew from each failure, so one with another cause lowers it;
      // a request alone leaves it standing.
      return {
        ...state,
        isFetching: false,
        isAuthenticated: false,
        isServerBusy: isBusy(refusalStatus(action.err)),
        failure: true,
        error: action.err,
      };
    case LOGIN.CANCEL:
      // `failure` stays false from the request, so a login that was left does not count as failed.
      return { ...state, isFetching: false };
    case USER.SET:
      // Merges, so a partial update keeps the other fields, whereas LOGIN.SUCCESS replaces the
      // user whole.
      return { ...state, user: { ...state.user, ...action.user } };
    case LOGIN.SET_SERVICES:
      return { ...state, services: { ...action.data } };
    case LOGIN.SET_LOCAL_AUTHENTICATED:
      return { ...state, isLocalAuthenticated: action.isLocalAuthenticated };
    default:
      return state;
  }
}
