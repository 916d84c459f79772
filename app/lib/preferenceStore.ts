import { secretStore } from '@/platform/secretStore';

import { logError } from './log';
import { isRecord } from './shapes';

type PreferenceMap = Record<string, unknown>;

const isBoolean = (value: unknown): value is boolean => typeof value === 'boolean';

const reportedKeys = new Set<string>();

/** What can't be read counts as never stored. Reported once: some keys are read again and again. */
async function readOrNull<T>(key: string, read: () => Promise<T | null>): Promise<T | null> {
  try {
    return await read();
  } catch (error) {
    if (!reportedKeys.has(key)) {
      reportedKeys.add(key);
      logError(error);
    }
    return null;
  }
}

const readJson = <T>(key: string, isValid: (value: unknown) => value is T) =>
  readOrNull(key, async () => {
    const stored = await secretStore.get(key);
    if (stored === null) return null;
    const value: unknown = JSON.parse(stored);
    if (!isValid(value)) throw new Error('A stored preference has another kind than the one asked for');
    return value;
  });

/** Small values that survive a restart, encrypted. Getters never reject; writes pass a failure on. */
export const PreferenceStore = {
  getStringAsync: (key: string) => readOrNull(key, () => secretStore.get(key)),

  /** Null leaves the key without a value. */
  setStringAsync: (key: string, value: string | null) =>
    value === null ? secretStore.remove(key) : secretStore.set(key, value),

  getBoolAsync: (key: string) => readJson(key, isBoolean),
  setBoolAsync: (key: string, value: boolean) => secretStore.set(key, JSON.stringify(value)),

  /** The caller names the shape it once wrote. */
  getMapAsync: <T extends object = PreferenceMap>(key: string) =>
    readJson(key, isRecord) as Promise<T | null>,
  setMapAsync: (key: string, value: object) => secretStore.set(key, JSON.stringify(value)),

  removeItem: (key: string) => secretStore.remove(key),
};
