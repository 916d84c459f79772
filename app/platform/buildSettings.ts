import { Platform } from 'react-native';

// The bundler puts the values in place of these expressions, so each has to be spelled out in full.
const baseApiUrl = process.env.EXPO_PUBLIC_BASE_API_URL;
const linkAddress = process.env.EXPO_PUBLIC_LINK_ADDRESS;
const webBaseDomain = process.env.EXPO_PUBLIC_WEB_BASE_DOMAIN;
const webAppOrigin = process.env.EXPO_PUBLIC_WEB_APP_ORIGIN;

// A browser build is served by the operator's own server unless told otherwise.
const pageOrigin = Platform.OS === 'web' ? window.location.origin : undefined;

/**
 * Beside the server that serves this page: a host name of its own keeps the web application out of the app's storage. An
 * address made of numbers has no names below it.
 */
function hostBesidePage(): string | undefined {
  if (Platform.OS !== 'web') return undefined;
  const { protocol, hostname, port } = window.location;
  const host = /^[\d.]+$|^\[/.test(hostname) ? 'localhost' : hostname;
  return `${protocol}//discover.${host}${port && `:${port}`}`;
}

/** Operators write their addresses with or without what stands around a host. */
const complete = (address: string) =>
  (/^https?:\/\//.test(address) ? address : `https://${address}`).replace(/\/+$/, '');

/** Where the operator's chat server is looked for. It may redirect: `client/operatorServer` knows where the server is. */
export const BASE_API_URL = complete(baseApiUrl || pageOrigin || 'https://chat.halvora.example');

/** Whether a server is the one that this page comes from. On a phone there is none. */
export const servesPage = (server: string) => server === pageOrigin;

/** The operator's web pages; ends with "/". */
export const WEB_BASE_DOMAIN = `${complete(webBaseDomain || pageOrigin || 'https://www.halvora.example')}/`;

/** The operator's web application, whose pages exchange messages with the app. */
export const WEB_APP_ORIGIN = complete(
  webAppOrigin || hostBesidePage() || 'https://discover.halvora.example',
);

// They stand with the web application where the operator names one.
const legalBase = webAppOrigin ? `${WEB_APP_ORIGIN}/` : WEB_BASE_DOMAIN;

/** Links that begin with it open the app as those of its own scheme do; in a browser they are the page's address. */
export const DEEP_LINK_REDIRECT_PREFIX = `${complete(linkAddress || pageOrigin || 'https://go.halvora.example')}/`;

/** The host of the operator's video calls, whose links open the room and its call. */
export const CONFERENCE_LINK_HOST = process.env.EXPO_PUBLIC_CONFERENCE_HOST || 'meet.halvora.example';

export const LEGAL_PAGES = {
  agreement: `${legalBase}assertion/user.html`,
  privacy: `${legalBase}assertion/privacy.html`,
};

/** The public workspace that anybody may join. */
export const OPEN_WORKSPACE = complete(
  process.env.EXPO_PUBLIC_OPEN_WORKSPACE || 'https://open.halvora.example',
);

/** The account that answers the users' questions. */
export const CUSTOMER_SERVICE_USERNAME = process.env.EXPO_PUBLIC_CUSTOMER_SERVICE_USERNAME || '11006';

/** A build without push notifications, crash reports and analytics. */
export const isFDroidBuild = !!process.env.EXPO_PUBLIC_FDROID_BUILD;

export const isOfficial = !!process.env.EXPO_PUBLIC_IS_OFFICIAL;
