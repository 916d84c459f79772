import { call, put } from 'typed-redux-saga';

import i18n, { deviceLanguage, isRTL, languageSettled, setLanguage } from '@/i18n';
import { logError } from '@/lib/log';
import { layoutDirection } from '@/platform/layoutDirection';
import { system } from '@/platform/system';
import { appStart, type Root, ROOT_OUTSIDE } from '@/store/actions/app';

/**
 * Shows the first screens, once their words are there. Words that run the other way than the layout turn it round:
 * nothing is open yet that the restart could take away.
 */
export function* openApp(root: Root, { keepsLink } = { keepsLink: true }) {
  const hasWords = yield* call(languageSettled);
  if (!hasWords || !isTurned()) {
    yield* put(appStart({ root }));
  } else {
    layoutDirection.set(isRTL(i18n.locale));
    system.restartApp({ keepsLink });
  }
}

/** Whether the words run the other way than the layout, which only a new start turns round. */
export const isTurned = () => isRTL(i18n.locale) !== layoutDirection.isRTL();

/** After a logout nothing is said in the former user's language, which the next one may not read. */
export function* speakDeviceLanguage() {
  setLanguage(deviceLanguage).catch(logError);
  yield* call(languageSettled);
}

export function* openOutside() {
  yield* speakDeviceLanguage();
  yield* openApp(ROOT_OUTSIDE, { keepsLink: false });
}
