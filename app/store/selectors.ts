import type { RootState } from './rootReducer';
import type { RoomInFront, User } from './types';

// Each answers a part of the state or a plain value, so that equal inputs give the identical answer.

const NOBODY: Partial<User> = {};

/** Whether this is the share window, and sends to a server of its own. */
export const isSharing = ({ share }: RootState) => Boolean(share.server.server);

/** The user that acts: in the share window the one of the server shared to, if there is one, else the logged-in one. */
export function getUserSelector({ share, login }: RootState): Partial<User> {
  return share.server.server ? (share.user ?? NOBODY) : login.user;
}

/** Of the server that is talked to: in the share window the one shared to, else the current one. */
export const getVersionSelector = ({ share, server }: RootState) =>
  (share.server.server ? share.server.version : server.version) ?? null;

/** Whether the user takes visitors' conversations now. */
export const isOmnichannelStatusAvailable = (user: Pick<User, 'statusLivechat'> | undefined) =>
  user?.statusLivechat === 'available';

/** The visitors who wait for an agent. */
export const getInquiryQueueSelector = ({ inquiry }: RootState) => inquiry.queued;

/** Whether the server offers any way to log in. */
export function getShowLoginButton({ login, settings }: RootState): boolean {
  return Boolean(
    settings.Accounts_ShowFormLogin || settings.Accounts_iframe_enabled || Object.keys(login.services).length,
  );
}

/** Whether people may open an account of their own: everyone, or whoever was invited. */
export function getShowRegistration({ settings, inviteLinks }: RootState): boolean {
  if (settings.Accounts_iframe_enabled) return false;
  const { Accounts_RegistrationForm: form } = settings;
  return form === 'Public' || (form === 'Secret URL' && !!inviteLinks.token);
}

/** Whether the screen lock waits for the user: until they have passed it, nothing of the app is seen, heard or read aloud. */
export const isLocked = ({ login }: RootState) => !login.isLocalAuthenticated;

/** Whether the user has the app before them: neither is it in the background nor does its lock lie over it. */
export const isAppInFront = (state: RootState) => state.app.foreground && !isLocked(state);

/**
 * The room, or the thread of it, that is before the user's eyes. What is read, told in passing or marked as open goes by
 * this.
 */
export const getRoomInFront = (state: RootState): RoomInFront | null =>
  isAppInFront(state) ? state.room.inFront : null;

/** Whether the user has the room itself before them, not just a thread of it. */
export function isRoomInFront(state: RootState, rid: string): boolean {
  const inFront = getRoomInFront(state);
  return inFront?.rid === rid && !inFront.tmid;
}

/** Whether a message stands where the user looks: a reply does so in its thread and in the room. */
export function isPlaceInFront(state: RootState, { rid, tmid }: { rid?: string; tmid?: unknown }): boolean {
  const inFront = getRoomInFront(state);
  return !!inFront && inFront.rid === rid && (!inFront.tmid || inFront.tmid === tmid);
}

/** Whether the user's session stands on the connection: without one nothing arrives, nor can anything be sent. */
export const isOnline = ({ meteor, login }: RootState) => meteor.connected && login.isAuthenticated;
