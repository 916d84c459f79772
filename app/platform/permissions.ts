import { PermissionsAndroid, Platform } from 'react-native';

import type { Permission, Permissions, PermissionStatus } from './permissions.types';

/** From Android 10 on, an app writes its own files without asking. */
const FIRST_WITH_SCOPED_STORAGE = 29;

const isNeeded = (permission: Permission) =>
  Platform.OS === 'android' &&
  (permission !== 'WRITE_EXTERNAL_STORAGE' || Platform.Version < FIRST_WITH_SCOPED_STORAGE);

/** The system tells that a permission is blocked only in answer to a request. */
const blocked = new Set<Permission>();

const STATUS: Record<string, PermissionStatus> = {
  [PermissionsAndroid.RESULTS.GRANTED]: 'granted',
  [PermissionsAndroid.RESULTS.DENIED]: 'denied',
  [PermissionsAndroid.RESULTS.NEVER_ASK_AGAIN]: 'blocked',
};

export const permissions: Permissions = {
  async check(permission) {
    if (!isNeeded(permission)) return 'granted';
    if (await PermissionsAndroid.check(PermissionsAndroid.PERMISSIONS[permission])) return 'granted';
    return blocked.has(permission) ? 'blocked' : 'denied';
  },

  async request(permission) {
    if (!isNeeded(permission)) return 'granted';
    const status = STATUS[await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS[permission])];
    if (status === 'blocked') blocked.add(permission);
    return status ?? 'unavailable';
  },
};
