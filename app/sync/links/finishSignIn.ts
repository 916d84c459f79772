import { call, select, take } from 'typed-redux-saga';

import { SERVER } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import type { LinkParams } from '@/store/types';

import { getContext } from '../context';
import { findRequest } from '../session/signInRequest';
import { finishOAuth } from '../session/webSignIn';

/** Finishes a sign-in in the system's browser, which comes back as a link and may have started the app anew. */
export function* finishSignIn({ credentialToken, credentialSecret }: LinkParams) {
  const isLoggedIn = yield* select((state: RootState) => state.login.isAuthenticated);
  if (!credentialToken || !credentialSecret || isLoggedIn) return;
  const request = yield* call(findRequest, credentialToken);
  if (!request) return;
  while (getContext()?.server !== request.server) yield* take(SERVER.SELECT_SUCCESS);
  yield* call(finishOAuth, credentialToken, credentialSecret, false);
}
