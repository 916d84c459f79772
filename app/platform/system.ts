import { reloadAppAsync, requireOptionalNativeModule } from 'expo';
import * as ScreenOrientation from 'expo-screen-orientation';
import * as SplashScreen from 'expo-splash-screen';
import * as SystemUI from 'expo-system-ui';
import { Appearance, BackHandler, Platform } from 'react-native';

import { spentLink } from './spentLink';
import { restDatabases } from './sqlite/driver';
import type { System } from './system.types';

// None of these is worth troubling the user with when the system refuses it.
const ignoreRefusal = () => {};

/** The share window of iOS has a cover of its own in place of the launch picture. */
const shareWindow = requireOptionalNativeModule<{ uncover(): void }>('ShareWindow');

SplashScreen.preventAutoHideAsync().catch(ignoreRefusal);

export const system: System = {
  exitApp: () => BackHandler.exitApp(),

  async restartApp({ keepsLink } = { keepsLink: false }) {
    if (!keepsLink) await spentLink.note().catch(ignoreRefusal);
    const goOn = await restDatabases();
    await reloadAppAsync().catch(() => {
      goOn();
      return spentLink.forget().catch(ignoreRefusal);
    });
  },

  lockToPortrait() {
    ScreenOrientation.lockAsync(ScreenOrientation.OrientationLock.PORTRAIT_UP).catch(ignoreRefusal);
  },

  hideSplash() {
    SplashScreen.hideAsync().catch(ignoreRefusal);
    shareWindow?.uncover();
  },

  onBackPress: (handler) => BackHandler.addEventListener('hardwareBackPress', () => handler('back')),
  onEscape: () => ({ remove() {} }),

  // The navigation bar needs no colour: the app draws behind it, and the system keeps its buttons legible.
  setWindowColors({ background, scheme }) {
    SystemUI.setBackgroundColorAsync(background).catch(ignoreRefusal);
    // What iOS draws itself follows this. Built with Xcode 27, that includes the clock, which hears no other wish.
    if (Platform.OS === 'ios') Appearance.setColorScheme(scheme === 'automatic' ? 'unspecified' : scheme);
  },

  setPageLanguage() {},
};
