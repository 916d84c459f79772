/*
 * Builds one action, which may carry just some of the counts.
 */
import { UNREAD } from '../actionTypes';
import type { UnreadCounts } from '../types';

export const updateUnreadNumber = (param: Partial<UnreadCounts>) => ({ type: UNREAD.UPDATE, param });
