import { call, put } from 'typed-redux-saga';

import i18n, { isRTL, languageSettled } from '@/i18n';
import { layoutDirection } from '@/platform/layoutDirection';
import { system } from '@/platform/system';
import { appStart, type Root } from '@/store/actions/app';

/**
 * Shows the first screens, once their words are there. Words that run the other way than the layout turn it round:
 * nothing is open yet that the restart could take away.
 */
export function* openApp(root: Root) {
  const hasWords = yield* call(languageSettled);
  const rtl = isRTL(i18n.locale);
  if (!hasWords || rtl === layoutDirection.isRTL()) {
    yield* put(appStart({ root }));
  } else {
    layoutDirection.set(rtl);
    system.restartApp({ keepsLink: true });
  }
}
