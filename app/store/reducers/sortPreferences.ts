/*
 * Holds the sorting and grouping choices. What arrives is spread over the current ones, so a
 * partial set changes just its own keys and `null` changes nothing.
 */
import type { AppAction } from '../actions';
import { SORT_PREFERENCES } from '../actionTypes';
import type { SortPreferences } from '../types';

const initialState: SortPreferences = {
  sortBy: 'activity',
  groupByType: false,
  showFavorites: false,
  showUnread: false,
};

export default function sortPreferences(state = initialState, action: AppAction): SortPreferences {
  switch (action.type) {
    case SORT_PREFERENCES.SET_ALL:
      return { ...state, ...action.preferences };
    default:
      return state;
  }
}
