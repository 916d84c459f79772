/*
 * Builds the actions that set the active users in the store or clear them.
 */
import { CLEAR_ACTIVE_USERS, SET_ACTIVE_USERS } from '../actionTypes';
import type { ActiveUsers } from '../types';

export const setActiveUsers = (activeUsers: ActiveUsers) => ({ type: SET_ACTIVE_USERS, activeUsers });
export const clearActiveUsers = () => ({ type: CLEAR_ACTIVE_USERS });
