import { existsSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

import { version } from 'react-native/package.json';

import { toPath } from './fileAddress';
import type { Foreign, Phone } from './phone';

type Tell = (value: unknown) => void;
/**
 * The outer key is a module or class, the inner one its member. The audio classes use the same
 * shape.
 */
export type Answers = Record<string, Record<string, Foreign>>;

/** What React Native's own native modules answer. */
export function createSystemModules(phone: Phone): Answers {
  const { platform, isTablet, size, storage } = phone;
  const isAndroid = platform === 'android';
  // Expects three plain numbers between dots: 1.2.3 gives 1, 2 and 3, while a suffix on the last
  // would make `patch` NaN.
  const [major, minor, patch] = version.split('.').map(Number);
  const reactNative = { isTesting: false, reactNativeVersion: { major, minor, patch, prerelease: null } };
  const window = { ...size, scale: 3, fontScale: 1 };
  // Android reports physical pixels where iOS reports points. At scale 3, a width of 400 becomes
  // 1200, and the density is 3 times Android's base of 160.
  const pixels = { ...window, width: size.width * 3, height: size.height * 3, densityDpi: 480 };
  // In its extension, the system tells no more of the app than this.
  const state = phone.isExtension ? 'extension' : 'active';
  const answer = (value: unknown) => phone.promise(Promise.resolve(value));
  // One object serves both platforms' link modules, so `phone.opened` holds the last link
  // whichever of them was called.
  const linking = {
    getInitialURL: () => answer(phone.launchLink),
    canOpenURL: () => answer(true),
    openURL(url: string) {
      phone.opened = url;
      return answer(true);
    },
  };
  const no = (tell: Tell) => tell(false);
  return {
    PlatformConstants: {
      getConstants: () =>
        isAndroid
          ? { ...reactNative, Version: 35, Release: '15', Model: 'Phone', Brand: 'Phone', uiMode: 'normal' }
          : {
              ...reactNative,
              osVersion: '18.0',
              systemName: 'iOS',
              interfaceIdiom: isTablet ? 'pad' : 'phone',
            },
    },
    DeviceInfo: {
      getConstants: () => ({
        Dimensions: isAndroid
          ? { windowPhysicalPixels: pixels, screenPhysicalPixels: pixels }
          : { window, screen: window },
        isEdgeToEdge: true,
      }),
    },
    SourceCode: { getConstants: () => ({ scriptURL: 'assets://index.bundle' }) },
    I18nManager: {
      getConstants: () => ({
        isRTL: !!storage.isRTL,
        doLeftAndRightSwapInRTL: true,
        localeIdentifier: 'zh_CN',
      }),
      // Written to the storage, which outlives a restart. Constants that were read earlier keep
      // the old direction.
      forceRTL: (isRTL: boolean) => void (storage.isRTL = isRTL),
    },
    AppState: {
      getConstants: () => ({ initialAppState: state }),
      getCurrentAppState: (tell: Tell) => tell(phone.copy({ app_state: state })),
    },
    Appearance: { getColorScheme: () => (phone.isDark ? 'dark' : 'light') },
    StatusBarManager: {
      getConstants: () => ({ HEIGHT: 24, DEFAULT_BACKGROUND_COLOR: 0 }),
      getHeight: (tell: Tell) => tell(phone.copy({ height: 44 })),
    },
    AccessibilityInfo: {
      isReduceMotionEnabled: no,
      isTouchExplorationEnabled: no,
      isAccessibilityServiceEnabled: no,
      isInvertColorsEnabled: no,
      isHighTextContrastEnabled: no,
      isGrayscaleEnabled: no,
    },
    IntentAndroid: linking,
    LinkingManager: linking,
    DeviceEventManager: {
      async invokeDefaultBackPressHandler() {
        if (phone.shared) {
          // The databases are looked at before each wait, so with none left there is no delay. If
          // they are gone after 2.5 seconds, the fourth look ends the loop at 3 seconds; after ten
          // waits it stops regardless.
          phone.takeDown();
          // Its screen lets the script run on for a second, in which a busy machine does less than a phone.
          for (let looks = 0; looks < 10 && phone.findDatabases().length; looks++) await wait(1000);
          phone.leaveDatabases();
        }
        // Set last, so a test that waits for it knows that the databases have been dealt with.
        // Without `phone.shared` it is set before the call returns.
        phone.hasEnded = true;
      },
    },
    PermissionsAndroid: {
      checkPermission: () => answer(true),
      requestPermission: () => answer('granted'),
    },
    Networking: { clearCookies: (tell: Tell) => tell(true) },
    SettingsManager: { getConstants: () => ({ settings: {} }) },
    ShareModule: { share: () => answer({ action: 'sharedAction' }) },
    ActionSheetManager: {
      showShareActionSheetWithOptions(
        { url }: { url?: string },
        _fail: Tell,
        tell: (...args: unknown[]) => void,
      ) {
        // Sharing without a `url` leaves `handedOver` as it was. Otherwise only the file's name is
        // kept: a path that ends in cache/note.txt gives note.txt.
        if (url) {
          const file = toPath(url);
          if (!existsSync(file)) phone.refuse(`The share sheet: there is no ${file}`);
          phone.handedOver = path.basename(file);
        }
        tell(true, null);
      },
    },
  };
}
