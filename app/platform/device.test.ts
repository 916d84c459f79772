/*
 * Checks from which system version on a scheme can be followed: 13 on iOS, 10 on Android, none
 * where the version is unknown.
 */
import { Platform } from 'react-native';

const mockSystem: { osVersion: string | null } = { osVersion: null };
jest.mock('expo-device', () => ({ ...mockSystem, DeviceType: {} }));

it.each([
  ['ios', '12.4', false],
  ['ios', '13.0', true],
  ['android', '9', false],
  ['android', '10', true],
  ['android', '8.1.0', false],
  ['android', null, false],
] as const)('on %s %s, a light/dark scheme to follow: %s', (os, osVersion, supported) => {
  // The module reads the platform while loading, so each case loads it afresh.
  jest.isolateModules(() => {
    mockSystem.osVersion = osVersion;
    jest.replaceProperty(Platform, 'OS', os);
    expect(require('./device').device.supportSystemTheme()).toBe(supported);
  });
});
