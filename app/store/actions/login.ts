import { LOGIN, LOGOUT, USER } from '../actionTypes';
import type { Credentials, LoginServices, User } from '../types';

/** `refusal` is what the user is told in place of the reason when it fails; null where a refusal is no news to them. */
export const loginRequest = (
  credentials: Credentials,
  logoutOnError?: boolean,
  isFromWebView?: boolean,
  refusal?: string | null,
) => ({
  type: LOGIN.REQUEST,
  credentials,
  logoutOnError,
  isFromWebView,
  refusal,
});

export const loginSuccess = (user: User, isStored = false) => ({ type: LOGIN.SUCCESS, user, isStored });
export const loginFailure = (err: unknown) => ({ type: LOGIN.FAILURE, err });
/** The user has left the form that a login was sent from. */
export const loginCancel = () => ({ type: LOGIN.CANCEL });
/** The server that the session was on is out of use. */
export const sessionLeft = () => ({ type: LOGIN.LEFT });
export const registerRequest = (token: string, refusal?: string) => ({
  type: LOGIN.REGISTER_REQUEST,
  token,
  refusal,
});
export const logout = (forcedByServer = false) => ({ type: LOGOUT, forcedByServer });

export const setUser = (user: Partial<User>) => ({ type: USER.SET, user });
export const deleteUser = (token: { token: string; uid: string }) => ({ type: USER.DELETE_USER, token });

export const setLoginServices = (data: LoginServices) => ({ type: LOGIN.SET_SERVICES, data });
export const setLocalAuthenticated = (isLocalAuthenticated: boolean) => ({
  type: LOGIN.SET_LOCAL_AUTHENTICATED,
  isLocalAuthenticated,
});
