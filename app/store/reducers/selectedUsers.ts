import type { AppAction } from '../actions';
import { SELECTED_USERS } from '../actionTypes';
import type { SelectedUser } from '../types';

type State = { users: SelectedUser[]; loading: boolean };

const initialState: State = { users: [], loading: false };

export default function selectedUsers(state = initialState, action: AppAction): State {
  switch (action.type) {
    case SELECTED_USERS.ADD_USER:
      return { ...state, users: [...state.users, action.user] };
    case SELECTED_USERS.REMOVE_USER:
      return { ...state, users: state.users.filter((user) => user.name !== action.user.name) };
    case SELECTED_USERS.SET_LOADING:
      return { ...state, loading: action.loading };
    case SELECTED_USERS.RESET:
      return { ...initialState };
    default:
      return state;
  }
}
