import { Platform } from 'react-native';

import { device } from './device';

// The bundler puts the value in place of this expression.
const iosStoreId = process.env.EXPO_PUBLIC_APP_STORE_ID;

export const STORE_NAME = device.isIOS ? 'App Store' : 'Play Store';

/** Where the platform's store takes ratings; a browser has no store, and iOS needs the app's id there. */
export const STORE_REVIEW_LINK = Platform.select<string | undefined>({
  ios: iosStoreId && `https://apps.apple.com/app/id${iosStoreId}?action=write-review`,
  android: `https://play.google.com/store/apps/details?id=${device.getBundleId}`,
  default: undefined,
});
