import type { AppAction } from '../actions';
import { SHARE } from '../actionTypes';
import type { Settings, ShareServer, ShareUser } from '../types';

type State = { user: ShareUser | null; server: ShareServer; settings: Settings };

const initialState: State = { user: {}, server: {}, settings: {} };

/** The server that the share window sends to, which need not be the current one. */
export default function share(state = initialState, action: AppAction): State {
  switch (action.type) {
    case SHARE.SELECT_SERVER:
      // Whoever acted on the one before has no business here.
      return { ...initialState, server: action.server };
    case SHARE.SET_USER:
      return { ...state, user: action.user };
    case SHARE.SET_SETTINGS:
      return { ...state, settings: action.settings };
    default:
      return state;
  }
}
