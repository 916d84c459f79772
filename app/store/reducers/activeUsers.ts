import type { AppAction } from '../actions';
import { SET_ACTIVE_USERS } from '../actionTypes';
import type { ActiveUsers } from '../types';

const initialState: ActiveUsers = {};

/** Presence by user id. */
export default function activeUsers(state = initialState, action: AppAction): ActiveUsers {
  switch (action.type) {
    case SET_ACTIVE_USERS:
      return { ...state, ...action.activeUsers };
    default:
      return state;
  }
}
