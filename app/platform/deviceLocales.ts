/*
 * Passes on Expo's own list of the device's locales unchanged.
 */
import { getLocales } from 'expo-localization';

import type { GetDeviceLocales } from './deviceLocales.types';

export const getDeviceLocales: GetDeviceLocales = getLocales;
