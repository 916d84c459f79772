import i18n, { isRTL, LANGUAGES, setLanguage } from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { undoneText } from '@/lib/errorText';
import { events, logError, logEvent } from '@/lib/log';
import { pause } from '@/lib/pause';
import { layoutDirection } from '@/platform/layoutDirection';
import { system } from '@/platform/system';
import { store } from '@/store';
import { appStart, ROOT_INSIDE, ROOT_LOADING } from '@/store/actions/app';
import { setUser } from '@/store/actions/login';

import { getContext, isCurrent, type ServerContext } from '../context';
import { offerRestart } from './offerRestart';
import { storeLanguage } from './storedSession';

/** Long enough for the notice to be read as one, not as a flicker. */
const SHORTEST_NOTICE = 300;

/** Nor may a server that doesn't answer keep the user from all screens. */
const SERVER_LIMIT = 10_000;

function noteFailure(error: unknown) {
  logEvent(events.LANG_SET_LANGUAGE_F);
  logError(error);
}

async function save(context: ServerContext, language: string) {
  const { client, server } = context;
  logEvent(events.LANG_SET_LANGUAGE);
  let hasWords = false;
  try {
    // The words first: without them the account would have a language that the app can't show.
    await LANGUAGES.find(({ value }) => value === language)?.file();
    hasWords = true;
    await client.saveUserPreferences({ language }, SERVER_LIMIT);
    if (!isCurrent(context)) return;
    await setLanguage(language);
    store.dispatch(setUser({ language }));
    // Only the next start needs it, and the server tells it then too.
    await storeLanguage(server, language).catch(noteFailure);
  } catch (error) {
    noteFailure(error);
    if (!isCurrent(context) || (!hasWords && (await offerRestart()))) return;
    const action = i18n.t('saving_preferences');
    showErrorAlert(undoneText(error, i18n.t('There_was_an_error_while_action', { action })));
  }
}

/** Gives the account and the app another language. Meanwhile a notice stands in the place of all screens. */
export async function changeLanguage(language: string): Promise<void> {
  const context = getContext();
  if (!context) return;
  store.dispatch(appStart({ root: ROOT_LOADING, text: i18n.t('Change_language_loading') }));
  await Promise.all([save(context, language), pause(SHORTEST_NOTICE)]);
  // The session may have ended meanwhile, and nobody is to be let in again.
  if (!isCurrent(context)) return;
  if (isRTL(i18n.locale) === layoutDirection.isRTL()) store.dispatch(appStart({ root: ROOT_INSIDE }));
  else system.restartApp();
}
