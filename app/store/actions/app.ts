/*
 * Names the roots the app can show and builds the actions that launch it, pick its root and set
 * its layout.
 */
import { APP } from '../actionTypes';

export const ROOT_OUTSIDE = 'outside';
export const ROOT_INSIDE = 'inside';
export const ROOT_LOADING = 'loading';
export const ROOT_NEW_SERVER = 'newServer';
export const ROOT_SET_USERNAME = 'setUsername';

export type Root =
  | typeof ROOT_OUTSIDE
  | typeof ROOT_INSIDE
  | typeof ROOT_LOADING
  | typeof ROOT_NEW_SERVER
  | typeof ROOT_SET_USERNAME;

/**
 * `type` comes after the spread, so nothing in `params` can replace it.
 */
export const appStart = (params: { root: Root; text?: string }) => ({ ...params, type: APP.START });
export const appReady = () => ({ type: APP.READY });
export const appInit = () => ({ type: APP.INIT });
export const appInitLocalSettings = () => ({ type: APP.INIT_LOCAL_SETTINGS });
export const setMasterDetail = (isMasterDetail: boolean) => ({ type: APP.SET_MASTER_DETAIL, isMasterDetail });
