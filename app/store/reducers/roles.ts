/*
 * Holds the role record: a set replaces it whole, an update or a removal copies it with one id
 * changed.
 */
import type { AppAction } from '../actions';
import { ROLES } from '../actionTypes';
import type { Roles } from '../types';

const initialState: Roles = {};

/** Role descriptions by role id. */
export default function roles(state = initialState, action: AppAction): Roles {
  switch (action.type) {
    case ROLES.SET:
      return action.roles;
    case ROLES.UPDATE:
      // A missing or empty description falls back to the id, so id 'guide' without one is stored
      // as 'guide'.
      return { ...state, [action.payload.id]: action.payload.desc || action.payload.id };
    case ROLES.REMOVE: {
      const { [action.payload.id]: removed, ...rest } = state;
      return rest;
    }
    default:
      return state;
  }
}
