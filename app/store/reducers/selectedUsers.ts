/*
 * Keeps the people picked so far and whether something is being done with them. Loading is tied to
 * the `request` object that started it, compared by identity, so an end counts only for the latest
 * start.
 */
import type { AppAction } from '../actions';
import { SELECTED_USERS } from '../actionTypes';
import type { SelectedUser } from '../types';

type State = { users: SelectedUser[]; loading: boolean; request?: object };

const initialState: State = { users: [], loading: false };

export default function selectedUsers(state = initialState, action: AppAction): State {
  switch (action.type) {
    case SELECTED_USERS.ADD_USER:
      return { ...state, users: [...state.users, action.user] };
    case SELECTED_USERS.REMOVE_USER:
      // Matches by `name`, so another object with the same name removes the user too.
      return { ...state, users: state.users.filter((user) => user.name !== action.user.name) };
    case SELECTED_USERS.SET_LOADING:
      // One that was left may end while the next is waited for.
      if (!action.loading && action.request !== state.request) return state;
      return { ...state, loading: action.loading, request: action.request };
    case SELECTED_USERS.RESET:
      // Forgets the request as well, so its end is ignored when it comes later.
      return { ...initialState };
    default:
      return state;
  }
}
