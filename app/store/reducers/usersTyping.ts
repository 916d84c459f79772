/*
 * Keeps a list without duplicates, in order of arrival. Adding a name already there returns the
 * same array, while removing builds a new one even without a match.
 */
import type { AppAction } from '../actions';
import { USERS_TYPING } from '../actionTypes';

const initialState: string[] = [];

/** Usernames that type in the open room. */
export default function usersTyping(state = initialState, action: AppAction): string[] {
  switch (action.type) {
    case USERS_TYPING.ADD:
      return state.includes(action.username) ? state : [...state, action.username];
    case USERS_TYPING.REMOVE:
      return state.filter((username) => username !== action.username);
    case USERS_TYPING.CLEAR:
      return [];
    default:
      return state;
  }
}
