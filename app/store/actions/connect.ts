import { METEOR } from '../actionTypes';

export const connectRequest = () => ({ type: METEOR.REQUEST });
export const connectSuccess = () => ({ type: METEOR.SUCCESS });
/** Whether the server answers calls, but something on the way lets no live connection through. */
export const connectFailure = (isBlocked: boolean) => ({ type: METEOR.FAILURE, isBlocked });
export const disconnect = (err?: unknown) => ({ type: METEOR.DISCONNECT, err });
