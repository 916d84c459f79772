/*
 * Builds plain actions for the sort preferences and for two reporting switches. The toggles carry
 * the new value, so sending the same one twice changes nothing more.
 */
import { SORT_PREFERENCES, TOGGLE_ANALYTICS_EVENTS, TOGGLE_CRASH_REPORT } from '../actionTypes';
import type { SortPreferences } from '../types';

export const setAllPreferences = (preferences?: Partial<SortPreferences> | null) => ({
  type: SORT_PREFERENCES.SET_ALL,
  preferences,
});
export const toggleCrashReport = (payload: boolean) => ({ type: TOGGLE_CRASH_REPORT, payload });
export const toggleAnalyticsEvents = (payload: boolean) => ({ type: TOGGLE_ANALYTICS_EVENTS, payload });
