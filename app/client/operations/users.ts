/*
 * Reads and changes what the server keeps about users: profile, preferences, status, presence and
 * avatar. Requests go straight to the transport, and nothing is stored here. `getUserInfo` and
 * `usersAutoComplete` check their replies and may reject over a missing field; the other replies
 * are passed on unchecked.
 */
import type { UserStatus } from '@/store/types';
import type { Transport } from '../types';
import { checked, readAccount, readUsers } from './shapes';
import type { Account, ServerUser, Success } from './types';

/**
 * Read as an account, so a user without a username is accepted, but one without an id makes this
 * reject.
 */
export const getUserInfo = (transport: Transport, userId: string) =>
  transport.get<Success & { user: Account }>('users.info', { userId }).then(checked({ user: readAccount }));

type Preferences = Record<string, unknown>;

export const getUserPreferences = (transport: Transport, userId: string) =>
  transport.get<Success & { preferences: Preferences }>('users.getPreferences', { userId });

/**
 * Goes to the same endpoint as `saveUserPreferences` but by `plainPost`, and names the user in the
 * body. The other names nobody and lets the caller pass a `limit` to the transport.
 */
export const setUserPreferences = (transport: Transport, userId: string, data: Preferences) =>
  transport.plainPost<Success & { user: { settings: { preferences: Preferences } } }>(
    'users.setPreferences',
    { userId, data },
  );

export const saveUserPreferences = (transport: Transport, data: Preferences, limit?: number) =>
  transport.post<Success>('users.setPreferences', { data }, limit);

export const saveUserProfile = (
  transport: Transport,
  data: { name?: string; username?: string; [field: string]: unknown },
  customFields?: Record<string, string>,
) => transport.post<Success & { user: ServerUser }>('users.updateOwnBasicInfo', { data, customFields });

export const setUserStatus = (transport: Transport, status: UserStatus, message: string) =>
  transport.post<Success>('users.setStatus', { status, message });

export const setUserPresenceAway = (transport: Transport) =>
  transport.methodCall<unknown>('UserPresence:away');

export const setUserPresenceOnline = (transport: Transport) =>
  transport.methodCall<unknown>('UserPresence:online');

export const resetAvatar = (transport: Transport, userId: string) =>
  transport.post<Success>('users.resetAvatar', { userId });

/**
 * The method takes its arguments by position, so `setAvatarFromService` fills a missing
 * `contentType` with an empty text and a missing `service` with null to keep the places.
 */
type AvatarChange = { data: string; contentType?: string; service?: string | null };

/** `data` is the picture as a data URL, or whatever the service needs to find it. */
export const setAvatarFromService = (
  transport: Transport,
  { data, contentType = '', service = null }: AvatarChange,
) => transport.methodCallWrapper<unknown>('setAvatarFromService', data, contentType, service);

export const getUsernameSuggestion = (transport: Transport) =>
  transport.get<Success & { result: string }>('users.getUsernameSuggestion');

/**
 * The username is read from the environment when the function is called, so the user has to be
 * known there by then.
 */
export const sendEmailCode = (transport: Transport) =>
  transport.post<Success>('users.2fa.sendEmailCode', {
    emailOrUsername: transport.environment.user().username,
  });

/**
 * Suggestions without an id or a username are left out of `items`, while a reply without a list
 * makes this reject.
 */
export const usersAutoComplete = (transport: Transport, selector: { conditions?: object; term: string }) =>
  transport
    .get<Success & { items: { _id: string; username: string }[] }>('users.autocomplete', {
      selector,
    })
    .then(checked({ items: readUsers }));
