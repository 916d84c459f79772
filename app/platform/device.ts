import { applicationId, nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import * as Device from 'expo-device';
import { Platform } from 'react-native';
import { initialWindowMetrics } from 'react-native-safe-area-context';

import type { Device as DeviceFacts } from './device.types';

const isIOS = Platform.OS === 'ios';
const version = nativeApplicationVersion ?? '';

// A status bar is at most this high where no notch or camera hole stretches it.
const PLAIN_STATUS_BAR = 24;
const { top = 0, left = 0 } = initialWindowMetrics?.insets ?? {};

const FIRST_SYSTEM_WITH_SCHEMES = isIOS ? 13 : 10;

export const device: DeviceFacts = {
  isIOS,
  isAndroid: !isIOS,
  isTablet: Device.deviceType === Device.DeviceType.TABLET,
  // A phone started on its side has the notch at its left.
  hasNotch: Math.max(top, left) > PLAIN_STATUS_BAR,
  getVersion: version,
  getReadableVersion: nativeBuildVersion ? `${version}.${nativeBuildVersion}` : version,
  getBundleId: applicationId ?? '',
  getDeviceModel: Device.modelName ?? '',
  supportSystemTheme: () => parseInt(Device.osVersion ?? '', 10) >= FIRST_SYSTEM_WITH_SCHEMES,
};
