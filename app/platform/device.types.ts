/** Facts that don't change while the app runs. */
export type Device = {
  isIOS: boolean;
  /** Everything that isn't iOS, browsers included. */
  isAndroid: boolean;
  isTablet: boolean;
  hasNotch: boolean;
  getVersion: string;
  /** The version with its build number. */
  getReadableVersion: string;
  getBundleId: string;
  getDeviceModel: string;
  /** Whether the system offers a light/dark scheme to follow. */
  supportSystemTheme(): boolean;
};
