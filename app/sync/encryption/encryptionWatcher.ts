import { call, put, select, takeLatest } from 'typed-redux-saga';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { ENCRYPTION, SETTINGS } from '@/store/actionTypes';
import { type encryptionDecodeKey, encryptionSet } from '@/store/actions/encryption';
import type { RootState } from '@/store/rootReducer';

import { getContext } from '../context';
import { findServerRecord } from '../session/storedSession';
import { getEncryption, startEncryption } from './Encryption';
import { setUpKeys, unlockKeys } from './ownKeys';

function* handleInit() {
  const context = getContext();
  const { settings, login } = yield* select((state: RootState) => state);
  if (!context || !login.user.id) return;
  try {
    const record = yield* call(findServerRecord, context.server);
    if (!record?.E2E_Enable && settings.E2E_Enable !== true) return;
    yield* call(setUpKeys, context, login.user.id);
  } catch (error) {
    logError(error);
  }
}

/** At the first login on a server its settings may come late, and an administrator can switch encryption on at any time. */
function* handleSettings() {
  const { settings, login } = yield* select((state: RootState) => state);
  const context = getContext();
  if (context && login.isAuthenticated && settings.E2E_Enable === true) startEncryption(context);
}

function* handleStop() {
  const context = getContext();
  if (context) getEncryption(context).stop();
  yield* put(encryptionSet());
}

function* handleDecodeKey({ password }: ReturnType<typeof encryptionDecodeKey>) {
  const context = getContext();
  const { id } = yield* select((state: RootState) => state.login.user);
  if (!context || !id) return;
  try {
    if (yield* call(unlockKeys, context, id, password)) return;
    showErrorAlert(i18n.t('Encryption_error_desc'), i18n.t('Encryption_error_title'));
  } catch (error) {
    // The password may well be right: whoever is told otherwise resets the keys, and with them the history.
    showFailure(error);
  }
}

/** Has the user's keys in place after a login, and forgets them with the session. */
export function* encryptionWatcher() {
  yield* takeLatest(ENCRYPTION.INIT, handleInit);
  yield* takeLatest([SETTINGS.ADD, SETTINGS.UPDATE], handleSettings);
  yield* takeLatest(ENCRYPTION.STOP, handleStop);
  yield* takeLatest(ENCRYPTION.DECODE_KEY, handleDecodeKey);
}
