/*
 * Builds the plain actions for selecting a server, asking for one and adding one. A select request
 * also reaches the login and socket reducers, which adjust their own state to it.
 */
import { SERVER } from '../actionTypes';

/**
 * With `changeServer` left at false, the login reducer keeps `isAuthenticated` as it was; the
 * socket's block is lifted either way.
 */
export const selectServerRequest = (
  server: string,
  version?: string | null,
  fetchVersion = true,
  changeServer = false,
) => ({ type: SERVER.SELECT_REQUEST, server, version, fetchVersion, changeServer });

export const selectServerSuccess = (server: string, version?: string | null) => ({
  type: SERVER.SELECT_SUCCESS,
  server,
  version,
});

export const selectServerFailure = () => ({ type: SERVER.SELECT_FAILURE });

/** One that the app repeats by itself is `silent` where it fails. */
export const serverRequest = (server: string, username: string | null = null, silent = false) => ({
  type: SERVER.REQUEST,
  server,
  username,
  silent,
});

export const serverFailure = (err?: unknown) => ({ type: SERVER.FAILURE, err });

export const serverInitAdd = (previousServer: string | null) => ({ type: SERVER.INIT_ADD, previousServer });

export const serverFinishAdd = () => ({ type: SERVER.FINISH_ADD });
