import { debounce } from '@/lib/debounce';
import { logError } from '@/lib/log';
import { store } from '@/store';

import { type Completion, readCompletion, type SignInAttempt } from './completion';

/** Pages lead on from one completing address to the next; the last of them counts. */
const QUIET = 3000;

/** Asks the server that runs the login page for a token; the page has left its cookies for that. */
async function askServer(): Promise<Record<string, unknown> | undefined> {
  const { Accounts_Iframe_api_url: url, Accounts_Iframe_api_method: method } = store.getState().settings;
  if (!url) return undefined;
  const response = await fetch(String(url), { method: String(method || 'GET'), credentials: 'include' });
  const reply = Object(await response.json());
  const resume = reply.login || reply.loginToken;
  return typeof resume === 'string' ? { resume } : undefined;
}

/** Watches what the pages of a sign-in come to, and finishes it once. */
export function followSignIn(
  attempt: SignInAttempt,
  finish: (credentials: Record<string, unknown>) => void,
  quiet = QUIET,
) {
  let isOver = false;
  const end = (credentials: Record<string, unknown>) => {
    if (isOver) return;
    isOver = true;
    finish(credentials);
  };
  const endSoon = debounce(end, quiet);
  const tryServer = debounce(
    () => {
      // Without a token the page stays, and the user may try again there.
      askServer().then((credentials) => credentials && end(credentials), logError);
    },
    QUIET,
    true,
  );
  const complete = (completion: Completion | undefined) => {
    if (completion === 'ask-server') tryServer();
    else if (completion) endSoon(completion);
  };
  return {
    complete,
    onAddress: (address: string) => complete(readCompletion(attempt, address)),
    stop() {
      isOver = true;
      endSoon.stop();
      tryServer.stop();
    },
  };
}
