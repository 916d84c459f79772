import { SELECTED_USERS } from '../actionTypes';
import type { SelectedUser } from '../types';

export const addUser = (user: SelectedUser) => ({ type: SELECTED_USERS.ADD_USER, user });
export const removeUser = (user: SelectedUser) => ({ type: SELECTED_USERS.REMOVE_USER, user });
export const reset = () => ({ type: SELECTED_USERS.RESET });
/** `request` is what is done with the people, the same at its start and at its end. */
export const setLoading = (loading: boolean, request: object) => ({
  type: SELECTED_USERS.SET_LOADING,
  loading,
  request,
});
