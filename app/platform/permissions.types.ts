export type Permission = 'READ_PHONE_STATE' | 'WRITE_EXTERNAL_STORAGE';

export type PermissionStatus =
  | 'granted'
  /** Not given yet: asking makes sense. */
  | 'denied'
  /** Refused for good: only the system's settings can change it. */
  | 'blocked'
  | 'unavailable';

/** Permissions that only some systems know. Where a system asks for none, they count as granted. */
export type Permissions = {
  check(permission: Permission): Promise<PermissionStatus>;
  request(permission: Permission): Promise<PermissionStatus>;
};
