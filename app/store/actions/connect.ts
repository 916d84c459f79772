import { METEOR } from '../actionTypes';

export const connectRequest = () => ({ type: METEOR.REQUEST });
export const connectSuccess = () => ({ type: METEOR.SUCCESS });
export const disconnect = (err?: unknown) => ({ type: METEOR.DISCONNECT, err });
