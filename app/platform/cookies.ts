/*
 * Empties the cookie store through React Native's networking module, whose answer is dropped.
 */
import { NativeModules } from 'react-native';

import type { Cookies } from './cookies.types';

export const cookies: Cookies = {
  clear: () => new Promise((resolve) => NativeModules.Networking.clearCookies(() => resolve())),
  reachesOtherSites: true,
};
