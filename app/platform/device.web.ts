import * as Device from 'expo-device';

import { expo as appConfig } from '../../app.json';

import type { Device as DeviceFacts } from './device.types';

const SMALLEST_TABLET = 600;

export const device: DeviceFacts = {
  isIOS: false,
  isAndroid: true,
  isTablet: Math.min(window.screen.width, window.screen.height) >= SMALLEST_TABLET,
  hasNotch: false,
  getVersion: appConfig.version,
  getReadableVersion: appConfig.version,
  getBundleId: appConfig.android.package,
  getDeviceModel: Device.modelName ?? [Device.osName, Device.osVersion].filter(Boolean).join(' '),
  supportSystemTheme: () => window.matchMedia('(prefers-color-scheme)').matches,
};
