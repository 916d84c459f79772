import type { AppAction } from '../actions';
import { METEOR } from '../actionTypes';

const initialState = { connecting: false, connected: false };

/** The live socket to the current server. */
export default function meteor(state = initialState, action: AppAction): typeof initialState {
  switch (action.type) {
    case METEOR.REQUEST:
      return { ...state, connecting: true, connected: false };
    case METEOR.SUCCESS:
      return { ...state, connecting: false, connected: true };
    case METEOR.DISCONNECT:
      return { ...initialState };
    default:
      return state;
  }
}
