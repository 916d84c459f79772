import type { AppAction } from '../actions';
import { INVITE_LINKS, LOGOUT } from '../actionTypes';
import type { Invite, InviteParams } from '../types';

type State = InviteParams & {
  /** Of an invite link opened before login, to be used after it. */
  token: string;
  /** The one server on which it counts. */
  server?: string;
  openedAt?: number;
  invite?: Partial<Invite>;
};

const initialState: State = { token: '', days: 1, maxUses: 0, invite: {} };

export default function inviteLinks(state = initialState, action: AppAction): State {
  switch (action.type) {
    case INVITE_LINKS.SET_TOKEN:
      return { token: action.token, server: action.server, openedAt: action.openedAt };
    case INVITE_LINKS.SET_PARAMS:
      return { ...state, ...action.params };
    case INVITE_LINKS.SET_INVITE:
      return { ...state, invite: action.invite };
    case INVITE_LINKS.SUCCESS:
    case INVITE_LINKS.FAILURE:
    case INVITE_LINKS.CLEAR:
    case LOGOUT:
      return { ...initialState };
    default:
      return state;
  }
}
