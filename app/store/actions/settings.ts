/*
 * Builds the actions on the settings: a record of them to add, one id with its value, or a clear.
 */
import { SETTINGS } from '../actionTypes';
import type { Settings, SettingValue } from '../types';

export const addSettings = (payload: Settings) => ({ type: SETTINGS.ADD, payload });
export const updateSettings = (id: string, value: SettingValue) => ({
  type: SETTINGS.UPDATE,
  payload: { id, value },
});
export const clearSettings = () => ({ type: SETTINGS.CLEAR });
