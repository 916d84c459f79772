import type { AppAction } from '../actions';
import { SERVER } from '../actionTypes';

type State = {
  connecting: boolean;
  connected: boolean;
  failure: boolean;
  /** What the server could not be opened for, unless the user was told. */
  error?: unknown;
  /** Address of the current server. */
  server: string;
  version?: string | null;
  loading: boolean;
  /** A further server is being added while the current one stays recorded as `previousServer`. */
  adding: boolean;
  previousServer: string | null;
  changingServer: boolean;
};

const initialState: State = {
  connecting: false,
  connected: false,
  failure: false,
  server: '',
  version: null,
  loading: true,
  adding: false,
  previousServer: null,
  changingServer: false,
};

export default function server(state = initialState, action: AppAction): State {
  switch (action.type) {
    case SERVER.REQUEST:
      return action.silent
        ? { ...state, connecting: true }
        : { ...state, connecting: true, failure: false, error: undefined };
    case SERVER.FAILURE:
      return { ...state, connecting: false, connected: false, failure: true, error: action.err };
    case SERVER.SELECT_REQUEST:
      return {
        ...state,
        server: action.server,
        version: action.version,
        connecting: true,
        connected: false,
        loading: true,
        changingServer: action.changeServer,
      };
    case SERVER.SELECT_SUCCESS:
      return {
        ...state,
        server: action.server,
        version: action.version,
        connecting: false,
        connected: true,
        loading: false,
        changingServer: false,
      };
    case SERVER.SELECT_FAILURE:
      return { ...state, connecting: false, connected: false, loading: false, changingServer: false };
    case SERVER.INIT_ADD:
      // The user need not wait for the server at hand to connect to another one.
      return { ...state, adding: true, connecting: false, previousServer: action.previousServer };
    case SERVER.FINISH_ADD:
      return { ...state, adding: false, previousServer: null };
    default:
      return state;
  }
}
