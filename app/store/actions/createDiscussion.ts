/*
 * Builds the three actions of creating a discussion: the request with its data, then the created
 * room or the error.
 */
import { CREATE_DISCUSSION } from '../actionTypes';
import type { CreatedRoom, NewDiscussion } from '../types';

export const createDiscussionRequest = (data: NewDiscussion) => ({ type: CREATE_DISCUSSION.REQUEST, data });
export const createDiscussionSuccess = (data: CreatedRoom) => ({ type: CREATE_DISCUSSION.SUCCESS, data });
export const createDiscussionFailure = (err: unknown) => ({ type: CREATE_DISCUSSION.FAILURE, err });
