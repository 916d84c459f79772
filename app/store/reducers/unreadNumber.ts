/*
 * Keeps unread counts by kind: an update overwrites the counts it brings and leaves the others,
 * while a logout sets all of them back to zero.
 */
import type { AppAction } from '../actions';
import { LOGOUT, UNREAD } from '../actionTypes';
import type { UnreadCounts } from '../types';

const initialState: UnreadCounts = { all: 0, direct: 0, teams: 0, channels: 0, discussions: 0 };

export default function unreadNumber(state = initialState, action: AppAction): UnreadCounts {
  switch (action.type) {
    case UNREAD.UPDATE:
      return { ...state, ...action.param };
    case LOGOUT:
      return initialState;
    default:
      return state;
  }
}
