/*
 * Hands small values through to AsyncStorage and turns a rejection of any of its three calls into
 * a `Failure` that is given the original error as text.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';

import { Failure } from './failure';
import type { KeyValueStore } from './keyValueStore.types';

/** Some users have their browser keep nothing for any page. */
function refuse(error: unknown): never {
  throw new Failure('Storage_refused', String(error));
}

export const keyValueStore: KeyValueStore = {
  getItem: (key) => AsyncStorage.getItem(key).catch(refuse),
  setItem: (key, value) => AsyncStorage.setItem(key, value).catch(refuse),
  removeItem: (key) => AsyncStorage.removeItem(key).catch(refuse),
};
