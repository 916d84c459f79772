/*
 * Keeps the state around the rooms list: its loading, its search text, its tab and what is open
 * over it. A request or a refresh starts a load, and success or failure ends either. Logout puts
 * everything back.
 */
import type { AppAction } from '../actions';
import { LOGOUT, ROOMS } from '../actionTypes';

type State = {
  isFetching: boolean;
  /**
   * Never true without `isFetching`: a refresh raises both, and the end of a load lowers both.
   */
  refreshing: boolean;
  failure: boolean;
  errorMessage: unknown;
  searchText: string;
  tabSelectIndex: number;
  showServerDropdown: boolean;
  /** The two `close…` flags are signals: each flip asks the open list to close. */
  closeServerDropdown: boolean;
  showSortDropdown: boolean;
  /**
   * Undefined until the first flip, which makes it true.
   */
  closeSortDropdown?: boolean;
  showSearchHeader: boolean;
};

const initialState: State = {
  isFetching: false,
  refreshing: false,
  failure: false,
  errorMessage: {},
  searchText: '',
  tabSelectIndex: 0,
  showServerDropdown: false,
  closeServerDropdown: false,
  showSortDropdown: false,
  showSearchHeader: false,
};

/** The rooms list's own state; the rooms themselves live in the database. */
export default function rooms(state = initialState, action: AppAction): State {
  switch (action.type) {
    case ROOMS.REQUEST:
      // Leaves `refreshing` as it is, so a request sent during a refresh does not end the refresh.
      return { ...state, isFetching: true, failure: false, errorMessage: {} };
    case ROOMS.SUCCESS:
      return { ...state, isFetching: false, refreshing: false };
    case ROOMS.FAILURE:
      return { ...state, isFetching: false, refreshing: false, failure: true, errorMessage: action.err };
    case ROOMS.REFRESH:
      return { ...state, isFetching: true, refreshing: true };
    case ROOMS.SET_SEARCH:
      return { ...state, searchText: action.searchText };
    case ROOMS.SET_TAB_SELECTE_INDEX:
      return { ...state, tabSelectIndex: action.tabSelectIndex };
    case ROOMS.CLOSE_SERVER_DROPDOWN:
      // Two closes in a row take it from false to true and back to false: what counts is the
      // change, not the value.
      return { ...state, closeServerDropdown: !state.closeServerDropdown };
    case ROOMS.TOGGLE_SERVER_DROPDOWN:
      return { ...state, showServerDropdown: !state.showServerDropdown };
    case ROOMS.CLOSE_SORT_DROPDOWN:
      return { ...state, closeSortDropdown: !state.closeSortDropdown };
    case ROOMS.OPEN_SEARCH_HEADER:
      return { ...state, showSearchHeader: true };
    case ROOMS.CLOSE_SEARCH_HEADER:
      return { ...state, showSearchHeader: false };
    case LOGOUT:
      // Puts the signals back as well, so a `close…` flag that stood at true changes here too.
      return initialState;
    default:
      return state;
  }
}
