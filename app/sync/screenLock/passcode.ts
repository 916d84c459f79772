import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';

import { logError } from '@/lib/log';
import { ATTEMPTS_KEY, LOCKED_OUT_TIMER_KEY, PASSCODE_KEY } from '@/lib/storageKeys';
import { keyValueStore } from '@/platform/keyValueStore';
import { secretStore } from '@/platform/secretStore';

import { MAX_ATTEMPTS, TIME_TO_LOCK } from './constants';

const digest = (passcode: string) => digestStringAsync(CryptoDigestAlgorithm.SHA256, passcode);

/** One that can't be read counts as there: else a failing storage would let anybody choose a new one. */
export async function hasPasscode(): Promise<boolean> {
  try {
    return Boolean(await secretStore.get(PASSCODE_KEY));
  } catch (error) {
    logError(error);
    return true;
  }
}

export const storePasscode = async (passcode: string) =>
  secretStore.set(PASSCODE_KEY, await digest(passcode));

export async function isPasscode(entry: string): Promise<boolean> {
  const stored = await secretStore.get(PASSCODE_KEY);
  return Boolean(stored) && stored === (await digest(entry));
}

/** With it go the tries that were used up on it. */
export async function removePasscode() {
  await secretStore.remove(PASSCODE_KEY);
  await resetAttempts();
}

/** Counts a wrong entry and answers whether it was one too many. */
export async function countWrongEntry(): Promise<boolean> {
  const attempts = (Number(await keyValueStore.getItem(ATTEMPTS_KEY)) || 0) + 1;
  if (attempts < MAX_ATTEMPTS) {
    await keyValueStore.setItem(ATTEMPTS_KEY, String(attempts));
    return false;
  }
  await keyValueStore.setItem(LOCKED_OUT_TIMER_KEY, new Date().toISOString());
  return true;
}

export async function resetAttempts() {
  await Promise.all([LOCKED_OUT_TIMER_KEY, ATTEMPTS_KEY].map((key) => keyValueStore.removeItem(key)));
}

/** The stored wait, and when it ends by a clock that nobody can set. */
let wait: { since: string; until: number } | undefined;

/** By `performance.now()`, when there may be new tries; null when nothing that can be read stands against them. */
export async function getLockedUntil(): Promise<number | null> {
  const since = await keyValueStore.getItem(LOCKED_OUT_TIMER_KEY).catch(logError);
  const begin = Date.parse(since ?? '');
  if (!since || Number.isNaN(begin)) return null;
  if (wait?.since !== since) {
    // It began before this start of the app. Where the clock was set back since, nobody has to wait for that time to come again.
    const passed = Math.max(Date.now() - begin, 0);
    wait = { since, until: performance.now() + TIME_TO_LOCK - passed };
  }
  if (wait.until > performance.now()) return wait.until;
  await resetAttempts().catch(logError);
  return null;
}
