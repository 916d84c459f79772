import { PreferenceStore } from '@/lib/preferenceStore';
import { SIGN_IN_KEY } from '@/lib/storageKeys';
import { inOrder } from '@/platform/inOrder';

/** A sign-in at another service, by the token that only this app and the chat server know. */
export type SignInRequest = { server: string; credentialToken: string };

/** So that no answer is taken twice. */
const oneByOne = inOrder();

/** For an answer that may come only after the system has ended the app. The latest request counts. */
export const storeRequest = ({ server, credentialToken }: SignInRequest) =>
  oneByOne(() => PreferenceStore.setMapAsync(SIGN_IN_KEY, { server, credentialToken }));

/** Which request of this app a token answers. One that the app never sent out answers none. */
export async function findRequest(credentialToken: string): Promise<SignInRequest | undefined> {
  const request = await PreferenceStore.getMapAsync<SignInRequest>(SIGN_IN_KEY);
  return request?.credentialToken === credentialToken ? request : undefined;
}

export const takeRequest = (credentialToken: string) =>
  oneByOne(async () => {
    const request = await findRequest(credentialToken);
    if (request) await PreferenceStore.removeItem(SIGN_IN_KEY);
    return request;
  });

/** Whichever it is, also that of another page or of the app's last run. */
export const dropRequest = () => oneByOne(() => PreferenceStore.removeItem(SIGN_IN_KEY));
