/*
 * Reads the user's locally stored choices, two reporting permissions that default to allowed and
 * the room sorting preferences.
 */
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { ANALYTICS_EVENTS_KEY, CRASH_REPORT_KEY, SORT_PREFS_KEY } from '@/lib/storageKeys';
import { keyValueStore } from '@/platform/keyValueStore';

/** What the user never refused is allowed. */
async function isAllowed(key: string): Promise<boolean> {
  const stored = await keyValueStore.getItem(key);
  if (stored === null) return true;
  try {
    // Just a stored JSON `false` refuses; `true`, `null` or `0` allow. Unparsable text is logged
    // and allows too, while a failing read rejects to the caller.
    return JSON.parse(stored) !== false;
  } catch (error) {
    logError(error);
    return true;
  }
}

export const getAllowCrashReport = () => isAllowed(CRASH_REPORT_KEY);
export const getAllowAnalyticsEvents = () => isAllowed(ANALYTICS_EVENTS_KEY);
export const getSortPreferences = () => PreferenceStore.getMapAsync(SORT_PREFS_KEY);
