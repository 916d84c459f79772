/*
 * Tracks whether the socket is being opened, is open or is blocked. `connecting` and `connected`
 * are never both true.
 */
import type { AppAction } from '../actions';
import { METEOR, SERVER } from '../actionTypes';

const initialState = { connecting: false, connected: false, isBlocked: false };

/** The live socket to the current server. */
export default function meteor(state = initialState, action: AppAction): typeof initialState {
  switch (action.type) {
    case METEOR.REQUEST:
      return { ...state, connecting: true, connected: false };
    case METEOR.SUCCESS:
      return { connecting: false, connected: true, isBlocked: false };
    case METEOR.DISCONNECT:
      return { ...state, connecting: false, connected: false };
    case METEOR.FAILURE:
      // Leaves the two connection flags alone; DISCONNECT is what lowers both.
      return { ...state, isBlocked: action.isBlocked };
    case SERVER.SELECT_REQUEST:
      // A block counts for the server it was met on, so selecting one starts without it.
      return { ...state, isBlocked: false };
    default:
      return state;
  }
}
