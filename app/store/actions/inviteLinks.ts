import { INVITE_LINKS } from '../actionTypes';
import type { Invite, InviteParams } from '../types';

export const inviteLinksSetToken = (token: string, server: string, openedAt = Date.now()) => ({
  type: INVITE_LINKS.SET_TOKEN,
  token,
  server,
  openedAt,
});
export const inviteLinksRequest = (token: string) => ({ type: INVITE_LINKS.REQUEST, token });
export const inviteLinksSuccess = () => ({ type: INVITE_LINKS.SUCCESS });
/** With an error, nobody knows yet whether the invite is good: it can be tried again. */
export const inviteLinksFailure = (unchecked?: { token: string; error: unknown }) => ({
  type: INVITE_LINKS.FAILURE,
  unchecked,
});
/** With a server, the invite to it is turned down for good. */
export const inviteLinksClear = (server?: string) => ({ type: INVITE_LINKS.CLEAR, server });
export const inviteLinksCreate = (rid: string) => ({ type: INVITE_LINKS.CREATE, rid });
export const inviteLinksSetParams = (params: InviteParams) => ({ type: INVITE_LINKS.SET_PARAMS, params });
export const inviteLinksSetInvite = (invite: Invite) => ({ type: INVITE_LINKS.SET_INVITE, invite });
