/*
 * Builds the table of what each native module answers, by module and member name: plain values for
 * constants, functions for the rest. The functions talk to no real device. They read the situation
 * from phone, such as isOffline or isAway, and leave there what the app did, such as opened or
 * handedOver. What the app stores, such as secrets, the badge and the copied text, goes to
 * phone.storage. Pickers and downloads are made elsewhere and spread in.
 */
import crypto from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';

import type { KeyCommand } from '../../app/platform/keyCommands.types';
import { expo as manifest } from '../../app.json';
import { isOthers, toPath, toUri, typeOf } from './fileAddress';
import type { Phone } from './phone';
import { createPickers } from './pickers';
import type { Answers } from './systemModules';
import { createDownloads } from './transfers';

const GROUP = 'group.app.halvora.chat';
const GRANTED = {
  granted: true,
  status: 'granted',
  canAskAgain: true,
  expires: 'never',
  accessPrivileges: 'all',
};
const grant = async () => GRANTED;

/**
 * Node.js gets the name without its hyphen, "SHA-256" as "SHA256". The result is raw bytes, for
 * the caller to encode.
 */
const hash = (algorithm: string, data: string) =>
  crypto.createHash(algorithm.replace('-', '')).update(data).digest();

type KeychainOptions = { keychainService?: string };
/**
 * The service is part of the name, so one key under two services is two secrets. Without a
 * service, "token" is kept as "app/token".
 */
const secretName = (key: string, { keychainService = 'app' }: KeychainOptions) => `${keychainService}/${key}`;

/**
 * A single bit, tested with &, so other flags may stand beside it: 3 & 1 is 1, but 2 & 1 is 0.
 */
const GRANT_READ = 1;

type Intent = { data: string; type?: string; flags?: number };

/** Another app can open only what it is let at, and there is one for known types alone. */
function view(phone: Phone, action: string, { data, type, flags = 0 }: Intent) {
  // Both are needed: an address of the kind that other apps can open, and the flag that lets them
  // read it.
  if (!isOthers(data) || !(flags & GRANT_READ)) phone.refuse(`${action}: nobody else may read ${data}`);
  const file = toPath(data);
  if (!fs.existsSync(file)) phone.refuse(`${action}: there is no ${file}`);
  // A type in the intent goes first, and the file's own is only asked for without one. If neither
  // is known this throws, as Android does when no app fits.
  if (!(type ?? typeOf(file))) throw new Error('No Activity found to handle Intent');
  // Only the name is kept: "/files/a/report.pdf" is noted as "report.pdf".
  phone.handedOver = path.basename(file);
  return { resultCode: 0 };
}

/** What Expo's native modules answer, for a user who grants everything. */
export function createAnswers(phone: Phone): Answers {
  const { platform, isTablet, storage, languages } = phone;
  const isAndroid = platform === 'android';
  // Shared by FileSystem and ExponentFileSystem below, so that both name the same places.
  const folders = {
    documentDirectory: `${toUri(storage.folder)}/files/`,
    cacheDirectory: `${toUri(storage.folder)}/cache/`,
    bundleDirectory: 'asset:///',
  };

  const pickers = createPickers(phone);
  // True once Android has been asked to authenticate while the app was away. It lasts as long as
  // this table, across calls.
  let isAsking = false;

  return {
    ExpoApplication: {
      applicationName: manifest.name,
      applicationId: isAndroid ? manifest.android.package : manifest.ios.bundleIdentifier,
      nativeApplicationVersion: manifest.version,
      nativeBuildVersion: '1',
    },
    ExpoDevice: {
      isDevice: true,
      modelName: 'Phone',
      deviceType: isTablet ? 2 : 1,
      osName: isAndroid ? 'Android' : 'iOS',
      osVersion: isAndroid ? '15' : '18.0',
    },
    ExponentConstants: {
      manifest,
      executionEnvironment: 'bare',
      statusBarHeight: 47,
      platform: { [platform]: {} },
    },
    ExpoLocalization: {
      // Language and region are cut from the ends of the tag, so "zh-Hans-CN" gives "zh" and "CN".
      // This needs tags that begin with a two-letter language and end with a two-letter region.
      getLocales: () =>
        languages.map((languageTag) => ({
          languageTag,
          languageCode: languageTag.slice(0, 2),
          regionCode: languageTag.slice(-2),
          textDirection: languageTag.startsWith('ar') ? 'rtl' : 'ltr',
        })),
      getCalendars: () => [
        { calendar: 'gregory', uses24hourClock: true, firstWeekday: 2, timeZone: 'Asia/Shanghai' },
      ],
    },
    ExpoCrypto: {
      randomUUID: () => crypto.randomUUID(),
      // Fills the caller's own memory. The offset and length matter, as the array may be a view of
      // part of a larger buffer, whose other bytes must stay as they are.
      getRandomValues: ({ buffer, byteOffset, byteLength }: Uint8Array) =>
        void crypto.randomFillSync(new Uint8Array(buffer, byteOffset, byteLength)),
      // The encoding is one that Buffer knows, and hex when the app names none.
      digestStringAsync: async (
        algorithm: string,
        text: string,
        { encoding = 'hex' }: { encoding?: BufferEncoding } = {},
      ) => hash(algorithm, text).toString(encoding),
    },
    ExpoSecureStore: {
      setValueWithKeyAsync: async (value: string, key: string, options: KeychainOptions) => {
        // Keys are made of letters, digits, underscores, dots and hyphens, with at least one of
        // them.
        if (!/^[\w.-]+$/.test(key)) phone.refuse(`ExpoSecureStore: key ${key}`);
        // The limit counts bytes, not characters: 700 Chinese characters take 2100 bytes in UTF-8
        // and are over it.
        if (Buffer.byteLength(value) > 2048) phone.refuse(`ExpoSecureStore: ${key} is too long`);
        storage.secrets.set(secretName(key, options), value);
      },
      // A secret that was never set is null, while a stored empty string comes back as it is.
      getValueWithKeyAsync: async (key: string, options: KeychainOptions) =>
        storage.secrets.get(secretName(key, options)) ?? null,
      deleteValueWithKeyAsync: async (key: string, options: KeychainOptions) =>
        void storage.secrets.delete(secretName(key, options)),
      AFTER_FIRST_UNLOCK: 0,
    },
    ExpoFontLoader: { getLoadedFonts: () => [], loadAsync: async () => {} },
    ExpoAsset: { downloadAsync: async (uri: string) => uri },
    ExpoSplashScreen: {
      preventAutoHideAsync: async () => true,
      // An extension has none.
      hide: () => void (phone.isCovered &&= phone.isExtension),
      // In the app this uncovers the window. In an extension isCovered keeps its value, and
      // ShareWindow.uncover is what changes it. As &&= only assigns to something true, a window
      // once uncovered is never covered again here.
      hideAsync: async () => void (phone.isCovered &&= phone.isExtension),
    },
    ExpoNotificationsEmitter: {
      getLastNotificationResponse: () => phone.lastNotification,
      clearLastNotificationResponse: () => void (phone.lastNotification = null),
    },
    // Android takes the notifications away with it.
    ExpoBadgeModule: {
      getBadgeCountAsync: async () => storage.badge ?? 0,
      setBadgeCountAsync: async (count: number) => {
        if (isAndroid && !count) phone.showsNotifications = false;
        storage.badge = count;
        return true;
      },
    },
    ExpoNotificationPermissionsModule: { getPermissionsAsync: grant, requestPermissionsAsync: grant },
    ExpoPushTokenManager: {
      // The token is made when first asked for and then kept in storage, so asking again gives the
      // same one until it is unregistered.
      getDevicePushTokenAsync: async () => (storage.pushToken ??= `push-token-${crypto.randomUUID()}`),
      unregisterForNotificationsAsync: async () => {
        // iOS gives up no more than the notifications, and Android only what its maker hears of.
        if (!isAndroid) return;
        // Comes before the token is dropped, so a failed attempt leaves it in place.
        if (phone.isOffline) throw new Error('Unregistering for notifications failed');
        storage.pushToken = undefined;
      },
    },
    ExpoNotificationPresenter: {
      dismissAllNotificationsAsync: async () => void (phone.showsNotifications = false),
    },
    ExpoNotificationChannelManager: { setNotificationChannelAsync: async (id: string) => ({ id }) },
    NotificationsServerRegistrationModule: { getRegistrationInfoAsync: async () => null },
    ExpoLocalAuthentication: {
      hasHardwareAsync: async () => true,
      isEnrolledAsync: async () => true,
      supportedAuthenticationTypesAsync: async () => [1],
      async authenticateAsync() {
        // A second question while one is open is cancelled at once. On Android with the app away,
        // the first call gets a promise that never settles, and each later call ends here.
        if (isAsking) return { success: false, error: 'app_cancel' };
        // Android shows no question to whoever is in another app, and waits for the answer.
        isAsking = isAndroid && phone.isAway;
        if (isAsking) return new Promise(() => {});
        // On iOS a user who is away makes this fail at once, without waiting.
        return { success: phone.recognisesUser && !phone.isAway };
      },
    },
    ExponentImagePicker: {
      requestCameraPermissionsAsync: grant,
      ...pickers.ExponentImagePicker,
    },
    ExpoDocumentPicker: pickers.ExpoDocumentPicker,
    PhotoConverter: pickers.PhotoConverter,
    ExpoAudio: {
      getRecordingPermissionsAsync: grant,
      requestRecordingPermissionsAsync: grant,
    },
    ExpoMediaLibraryNext: { requestPermissionsAsync: grant },
    ExpoLocation: {
      requestForegroundPermissionsAsync: grant,
      getLastKnownPositionAsync: async () => null,
      getCurrentPositionAsync: async () => ({
        // Where the chat server's people are.
        coords: { latitude: 30.2741, longitude: 120.1551 },
        timestamp: Date.now(),
      }),
    },
    ExpoClipboard: {
      setStringAsync: async (text: string) => {
        storage.copied = text;
        return true;
      },
      // Before anything was copied the clipboard reads as empty text, not as null.
      getStringAsync: async () => storage.copied ?? '',
    },
    ExpoWebBrowser: {
      openBrowserAsync: async (url: string) => {
        // Nothing is opened: the address is noted, and the last one replaces those before.
        phone.opened = url;
        return { type: 'opened' };
      },
    },
    FileSystem: {
      ...folders,
      // A path, where all others are addresses.
      appleSharedContainers: isAndroid ? {} : { [GROUP]: path.join(storage.folder, 'group') },
      ...createDownloads(phone),
    },
    ExponentFileSystem: folders,
    ExpoIntentLauncher: {
      startActivity: async (action: string, intent: Intent) => view(phone, action, intent),
    },
    KeyCommands: {
      // The new list replaces the former one, so the app has to pass all its commands each time.
      listen: async (commands: KeyCommand[]) => void (phone.keyCommands = commands),
      // Only Android's half can.
      giveBack: isAndroid ? async (time: number) => void phone.givenBack.push(time) : undefined,
    },
    LostConnections: {
      closeOlder(milliseconds: number) {
        // Closes the line only if it has been dead for at least the given time. At 10000, with
        // 3000 given, the limit is 7000: a line dead since 8000 stays, one dead since 6000 is
        // closed.
        if (!phone.deadLine || performance.now() - milliseconds < phone.deadLine.since) return;
        phone.deadLine.close();
        // Forgotten as well as closed, since a request waits for as long as it finds a deadLine.
        phone.deadLine = undefined;
      },
    },
    ShareWindow: {
      // The counterpart of ExpoSplashScreen.hide: this one uncovers an extension and leaves the
      // app as it is.
      uncover: () => void (phone.isCovered &&= !phone.isExtension),
      close: () => void (phone.hasEnded = true),
    },
    ExpoSQLite: {
      defaultDatabaseDirectory: `${storage.folder}/files/SQLite`,
      ensureDatabasePathExistsAsync() {},
    },
  };
}
