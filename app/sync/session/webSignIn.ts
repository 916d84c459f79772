import { PreferenceStore } from '@/lib/preferenceStore';
import { SIGN_IN_KEY } from '@/lib/storageKeys';
import { inOrder } from '@/platform/inOrder';
import { store } from '@/store';
import { loginRequest } from '@/store/actions/login';

import { getContext } from '../context';

/** A sign-in at another service, by the token that only this app and the chat server know. */
export type SignInRequest = { server: string; credentialToken: string };

/** So that no answer is taken twice. */
const oneByOne = inOrder();

/** For an answer that comes as a link, perhaps only after the system has ended the app. The latest request counts. */
export const expectAnswer = ({ server, credentialToken }: SignInRequest) =>
  oneByOne(() => PreferenceStore.setMapAsync(SIGN_IN_KEY, { server, credentialToken }));

/** Which request of this app a token answers. One that the app never sent out answers none. */
export async function findRequest(credentialToken: string): Promise<SignInRequest | undefined> {
  const request = await PreferenceStore.getMapAsync<SignInRequest>(SIGN_IN_KEY);
  return request?.credentialToken === credentialToken ? request : undefined;
}

const takeRequest = (credentialToken: string) =>
  oneByOne(async () => {
    const request = await findRequest(credentialToken);
    if (request) await PreferenceStore.removeItem(SIGN_IN_KEY);
    return request;
  });

/** Logs in with what another service vouched for the user with, unless they are on another server or inside by now. */
export function logInWith(
  server: string,
  external: Record<string, unknown>,
  isFromWebView = true,
  refusal?: null,
) {
  const isInside = !!store.getState().login.user.token;
  if (getContext()?.server === server && !isInside)
    store.dispatch(loginRequest({ external }, false, isFromWebView, refusal));
}

/** Logs in with the answer to a request of this app, which counts once. */
export async function finishOAuth(credentialToken: string, credentialSecret: string, isFromWebView: boolean) {
  const request = await takeRequest(credentialToken);
  if (request) logInWith(request.server, { oauth: { credentialToken, credentialSecret } }, isFromWebView);
}
