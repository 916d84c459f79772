import { call, delay, put, race, select, take, takeLatest } from 'typed-redux-saga';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { isCancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { type encryptionDecodeKey, encryptionSet, encryptionStop } from '@/store/actions/encryption';
import { ENCRYPTION, SETTINGS } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';

import { getContext, type ServerContext } from '../context';
import { findServerRecord } from '../session/storedSession';
import { getEncryption } from './Encryption';
import { followOtherPages, setUpKeys, startEncryption, unlockKeys } from './ownKeys';

const FIRST_PAUSE = 5000;
const LONGEST_PAUSE = 60_000;

/** Tries again until it succeeds: without the keys nothing that is encrypted can be read or written. */
function* setUpAtLast(context: ServerContext, userId: string) {
  for (let pause = FIRST_PAUSE; ; pause = Math.min(2 * pause, LONGEST_PAUSE)) {
    try {
      yield* call(setUpKeys, context, userId);
      return;
    } catch (error) {
      if (isCancelled(error)) return;
      logError(error);
    }
    yield* delay(pause);
    // By a new connection.
    if (getEncryption(context).isSettled) return;
  }
}

function* handleInit() {
  const context = getContext();
  const { settings, login } = yield* select((state: RootState) => state);
  if (!context || !login.user.id) return;
  try {
    const record = yield* call(findServerRecord, context.server);
    if (!record?.E2E_Enable && settings.E2E_Enable !== true) {
      // Switched off since the banner was last shown.
      yield* put(encryptionSet());
      return;
    }
    yield* race({ done: call(setUpAtLast, context, login.user.id), left: take(ENCRYPTION.STOP) });
  } catch (error) {
    logError(error);
  }
}

/**
 * At the first login on a server its settings may come late, and an administrator can switch encryption on and off at any time.
 * Switched off, it ends here as it does at the next start: else this device would write what others can't read.
 */
function* handleSettings() {
  const { settings, login } = yield* select((state: RootState) => state);
  const context = getContext();
  if (!context || !login.isAuthenticated) return;
  const { isSettled, settingUp } = getEncryption(context);
  if (settings.E2E_Enable === true && !isSettled) startEncryption(context);
  if (settings.E2E_Enable !== false) return;
  // It tells its outcome.
  yield* call(async () => settingUp?.catch(() => {}));
  const { enabled, banner } = yield* select((state: RootState) => state.encryption);
  if (enabled || banner) yield* put(encryptionStop());
}

function* handleStop() {
  const context = getContext();
  if (context) getEncryption(context).stop();
  yield* put(encryptionSet());
}

function* handleDecodeKey({ password }: ReturnType<typeof encryptionDecodeKey>) {
  try {
    const context = getContext();
    const { id } = yield* select((state: RootState) => state.login.user);
    if (!context || !id) return;
    if (yield* call(unlockKeys, context, id, password)) return;
    showErrorAlert(i18n.t('Encryption_error_desc'), i18n.t('Encryption_error_title'));
  } catch (error) {
    // The password may well be right: whoever is told otherwise resets the keys, and with them the history.
    showFailure(error);
  } finally {
    AppEventEmitter.emit('PASSWORD_TRIED');
  }
}

/** Has the user's keys in place after a login, and forgets them with the session. */
export function* encryptionWatcher() {
  followOtherPages();
  yield* takeLatest(ENCRYPTION.INIT, handleInit);
  yield* takeLatest([SETTINGS.ADD, SETTINGS.UPDATE], handleSettings);
  yield* takeLatest(ENCRYPTION.STOP, handleStop);
  yield* takeLatest(ENCRYPTION.DECODE_KEY, handleDecodeKey);
}
