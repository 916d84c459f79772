import AsyncStorage from '@react-native-async-storage/async-storage';

import type { KeyValueStore } from './keyValueStore.types';
import { secretStore } from './secretStore';
import { sharedFolder } from './sharedFolder';

/** On iOS the plain storage is another one in the share window, where wrong passcodes would be counted anew. */
export const keyValueStore: KeyValueStore = sharedFolder
  ? { getItem: secretStore.get, setItem: secretStore.set, removeItem: secretStore.remove }
  : AsyncStorage;
