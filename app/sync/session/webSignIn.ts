import { logError } from '@/lib/log';
import { store } from '@/store';
import { loginRequest } from '@/store/actions/login';

import { getContext } from '../context';
import { type SignInRequest, storeRequest, takeRequest } from './signInRequest';
import { logIn, wantLogin } from './wantedLogin';

/** Has the answer to a sign-in let the user in, also where it comes as a link, for as long as they want that. */
export function expectAnswer(wish: AbortSignal, request: SignInRequest): Promise<void> {
  wish.addEventListener('abort', () => {
    takeRequest(request.credentialToken).catch(logError);
  });
  return storeRequest(request);
}

/** What vouches for the user at one server does so nowhere else, and for nobody who is inside by now. */
const isAtDoorOf = (server: string) => getContext()?.server === server && !store.getState().login.user.token;

/** Logs in with what another service vouched for the user with. */
export function logInWith(
  wish: AbortSignal,
  server: string,
  external: Record<string, unknown>,
  isFromWebView = true,
  refusal?: null,
) {
  if (isAtDoorOf(server)) logIn(wish, loginRequest({ external }, false, isFromWebView, refusal));
}

/** Logs in with the answer to a request of this app, which counts once. */
export async function finishOAuth(credentialToken: string, credentialSecret: string, isFromWebView: boolean) {
  const request = await takeRequest(credentialToken);
  if (!request || !isAtDoorOf(request.server)) return;
  const external = { oauth: { credentialToken, credentialSecret } };
  logIn(wantLogin(), loginRequest({ external }, false, isFromWebView));
}
