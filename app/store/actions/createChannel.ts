/*
 * Builds the three actions of creating a channel: the request with its data, then the created room
 * or the error.
 */
import { CREATE_CHANNEL } from '../actionTypes';
import type { CreatedRoom, NewChannel } from '../types';

export const createChannelRequest = (data: NewChannel) => ({ type: CREATE_CHANNEL.REQUEST, data });
export const createChannelSuccess = (data: CreatedRoom) => ({ type: CREATE_CHANNEL.SUCCESS, data });
/**
 * `isTeam` stays undefined unless the caller passes it.
 */
export const createChannelFailure = (err: unknown, isTeam?: boolean) => ({
  type: CREATE_CHANNEL.FAILURE,
  err,
  isTeam,
});
