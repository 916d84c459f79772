import { belongsTo } from '@/client/credentials';
import i18n from '@/i18n';
import { askFirst, showErrorAlert } from '@/lib/alert';
import { debounce } from '@/lib/debounce';
import { logError } from '@/lib/log';
import { nameServer } from '@/lib/nameServer';
import { signIn } from '@/platform/signIn';
import { store } from '@/store';

import { type Completion, readCompletion, type SignInAttempt } from './completion';

/** Pages lead on from one completing address to the next; the last of them counts. */
const QUIET = 3000;

/** Whether a page's word may log the user in. A server can name any page, also one that knows the user from elsewhere. */
async function mayVouch(page: string, server: string) {
  if (belongsTo(server, page)) return true;
  // The question stands in the app's own window.
  signIn.windows?.close();
  return askFirst({
    title: i18n.t('Login'),
    message: i18n.t('Login_by_page', { server: nameServer(server), page: nameServer(new URL(page).origin) }),
    confirmationText: i18n.t('Login'),
  });
}

/** Asks the page that the server names for a token; the sign-in has left its cookies for that. */
async function askForToken(server: string): Promise<Record<string, unknown> | undefined> {
  const { server: current, settings } = store.getState();
  const { Accounts_Iframe_api_url: named, Accounts_Iframe_api_method: method } = settings;
  if (!named || current.server !== server) return undefined;
  const page = new URL(String(named), server).href;
  if (!(await mayVouch(page, server))) return undefined;
  let isAwaited = !belongsTo(server, page);
  try {
    const response = await fetch(page, { method: String(method || 'GET'), credentials: 'include' });
    // It may have led on to somebody else's.
    const isElsewhere = !!response.url && !belongsTo(new URL(page).origin, response.url);
    if (isElsewhere && !(await mayVouch(response.url, server))) return undefined;
    isAwaited ||= isElsewhere;
    const reply = Object(await response.json());
    const resume = reply.login || reply.loginToken;
    if (typeof resume === 'string') return { resume };
  } catch (error) {
    logError(error);
  }
  // Whoever agreed to it waits for the login, and the window in which to try again is closed.
  if (isAwaited) showErrorAlert(i18n.t('Login_error'), i18n.t('Oops'));
  return undefined;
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
  let isAsking = false;
  const ask = async () => {
    // The page may go on reporting while the user is asked.
    if (isAsking) return;
    isAsking = true;
    // Without a token the page stays, and the user may try again there.
    const credentials = await askForToken(attempt.server).catch(logError);
    isAsking = false;
    if (credentials) end(credentials);
  };
  const tryServer = debounce(() => void ask(), QUIET, true);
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
