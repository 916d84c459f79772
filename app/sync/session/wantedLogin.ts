import { logError } from '@/lib/log';
import { store } from '@/store';
import { loginCancel, type loginRequest, type registerRequest } from '@/store/actions/login';

import { dropRequest } from './signInRequest';
import { readUserId } from './storedSession';

// Only the login that its user wants now lets anybody in. Whatever leads to one begins here with the user's press and ends here,
// once it has all that it takes: a new account, a code, another service's word. That may come late, when somebody else sits there.

let wanted = new AbortController();
/** What is asked at one server's forms, which open before it takes calls, is for no other. */
let place = '';
const findPlace = () => store.getState().server.server;
/** Who was logged in here when the user asked, in whichever page. */
let former: Promise<string | null> = Promise.resolve(null);

/** Ends with the login that the user wants now. */
export const getWish = (): AbortSignal => wanted.signal;

/** The user has left the form, or what else they asked from: they wait for no login any more. */
export function giveUpLogin() {
  wanted.abort();
  if (store.getState().login.isFetching) store.dispatch(loginCancel());
}

/** The user asks to be let in, and for nothing that was asked for before. The answer is what `logIn` takes. */
export function wantLogin(): AbortSignal {
  giveUpLogin();
  dropRequest().catch(logError);
  place = findPlace();
  former = readUserId(place);
  wanted = new AbortController();
  return wanted.signal;
}

/** Logs in, unless that isn't wanted any more. Answers whether it was. */
export function logIn(wish: AbortSignal, request: ReturnType<typeof loginRequest | typeof registerRequest>) {
  const isWanted = !wish.aborted && findPlace() === place;
  if (isWanted) store.dispatch(request);
  return isWanted;
}

/** Whether another page has let somebody else in since the user asked. */
export async function isOvertaken(server: string, userId: string): Promise<boolean> {
  const present = await readUserId(server);
  return present !== null && present !== userId && present !== (await former);
}
