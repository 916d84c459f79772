/*
 * Holds the permission record: a set replaces it whole, an update touches one id.
 */
import type { AppAction } from '../actions';
import { PERMISSIONS } from '../actionTypes';
import type { Permissions } from '../types';

const initialState: Permissions = {};

/** The roles that hold each permission. */
export default function permissions(state = initialState, action: AppAction): Permissions {
  switch (action.type) {
    case PERMISSIONS.SET:
      return action.permissions;
    case PERMISSIONS.UPDATE:
      // The new roles replace the old list and are not merged into it.
      return { ...state, [action.payload.id]: action.payload.roles };
    default:
      return state;
  }
}
