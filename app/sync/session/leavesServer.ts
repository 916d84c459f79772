import { LOGOUT, SERVER } from '@/store/actionTypes';

import { getContext } from '../context';

/** Whether an action ends what is under way for the current server. To choose the same server again does not. */
export const leavesServer = (action: { type: string; server?: string }) =>
  action.type === LOGOUT || (action.type === SERVER.SELECT_REQUEST && action.server !== getContext()?.server);
