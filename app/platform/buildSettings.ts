import { Platform } from 'react-native';

// The bundler puts the values in place of these expressions, so each has to be spelled out in full.
const baseApiUrl = process.env.EXPO_PUBLIC_BASE_API_URL;
const webBaseDomain = process.env.EXPO_PUBLIC_WEB_BASE_DOMAIN;

// A browser build is served by the operator's own server unless told otherwise.
const pageOrigin = Platform.OS === 'web' ? window.location.origin : undefined;

const withoutSlash = (address: string) => address.replace(/\/+$/, '');

/** The operator's chat server. */
export const BASE_API_URL = withoutSlash(baseApiUrl || pageOrigin || 'https://chat.halvora.example');

/** The operator's web pages; ends with "/". */
export const WEB_BASE_DOMAIN = `${withoutSlash(webBaseDomain || pageOrigin || 'https://www.halvora.example')}/`;

export const LEGAL_PAGES = {
  agreement: `${WEB_BASE_DOMAIN}assertion/user.html`,
  privacy: `${WEB_BASE_DOMAIN}assertion/privacy.html`,
};

/** The account that answers the users' questions. */
export const CUSTOMER_SERVICE_USERNAME = process.env.EXPO_PUBLIC_CUSTOMER_SERVICE_USERNAME || '11006';

/** A build without push notifications, crash reports and analytics. */
export const isFDroidBuild = !!process.env.EXPO_PUBLIC_FDROID_BUILD;

export const isOfficial = !!process.env.EXPO_PUBLIC_IS_OFFICIAL;
