/** Facts that don't change while the app runs. */
export type Device = {
  isIOS: boolean;
  isAndroid: boolean;
  isTablet: boolean;
  hasNotch: boolean;
  getVersion: string;
  getReadableVersion: string;
  getBundleId: string;
  getDeviceModel: string;
  /** Whether the system offers a light/dark scheme to follow. */
  supportSystemTheme(): boolean;
};
