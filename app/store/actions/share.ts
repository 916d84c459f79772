/*
 * Builds the actions that hand over a server, settings and a user, where null stands for no user.
 */
import { SHARE } from '../actionTypes';
import type { Settings, ShareServer, ShareUser } from '../types';

export const shareSelectServer = (server: ShareServer) => ({ type: SHARE.SELECT_SERVER, server });
export const shareSetSettings = (settings: Settings) => ({ type: SHARE.SET_SETTINGS, settings });
export const shareSetUser = (user: ShareUser | null) => ({ type: SHARE.SET_USER, user });
