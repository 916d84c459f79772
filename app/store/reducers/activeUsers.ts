/*
 * Keeps a record of users that grows by merging: a new entry replaces the one under the same id,
 * and the others stay until a clear.
 */
import type { AppAction } from '../actions';
import { CLEAR_ACTIVE_USERS, SET_ACTIVE_USERS } from '../actionTypes';
import type { ActiveUsers } from '../types';

const initialState: ActiveUsers = {};

/** Presence by user id. */
export default function activeUsers(state = initialState, action: AppAction): ActiveUsers {
  switch (action.type) {
    case SET_ACTIVE_USERS:
      return { ...state, ...action.activeUsers };
    case CLEAR_ACTIVE_USERS:
      return initialState;
    default:
      return state;
  }
}
