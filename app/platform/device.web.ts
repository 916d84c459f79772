import { expo as appConfig } from '../../app.json';

import type { Device as DeviceFacts } from './device.types';

const SMALLEST_TABLET = 600;

/** The system as the browser names it, such as "X11; Linux x86_64". To know models takes a library of names. */
const [, system = ''] = /\(([^)]*)\)/.exec(window.navigator.userAgent) ?? [];

export const device: DeviceFacts = {
  isIOS: false,
  isAndroid: true,
  isTablet: Math.min(window.screen.width, window.screen.height) >= SMALLEST_TABLET,
  hasNotch: false,
  getVersion: appConfig.version,
  getReadableVersion: appConfig.version,
  getBundleId: appConfig.android.package,
  getDeviceModel: system,
  supportSystemTheme: () => window.matchMedia('(prefers-color-scheme)').matches,
};
