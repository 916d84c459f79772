/*
 * Opens addresses in other apps or inside this one, and tells which link the app was opened by. An
 * address to be opened goes through `checkAddress` first, which throws for a refused one: `open`
 * and `openInApp` then reject, while `canOpen` answers false.
 */
import { openBrowserAsync } from 'expo-web-browser';
import { Linking, Platform } from 'react-native';

import { checkAddress, CONTACT_SCHEMES, WEB_SCHEMES } from './addressCheck';
import type { Links } from './links.types';
import { spentLink } from './spentLink';

const BROWSER_SCHEMES = ['googlechrome', 'googlechromes', 'firefox', 'brave'];
const ALLOWED_SCHEMES = [...WEB_SCHEMES, ...CONTACT_SCHEMES, ...BROWSER_SCHEMES];

/** iOS names the link that it began the app with as long as that runs, and tells all others to `onLink`. */
let isNamed = false;

export const links: Links = {
  async open(url) {
    await Linking.openURL(checkAddress(url, ALLOWED_SCHEMES));
  },

  async canOpen(url) {
    try {
      return await Linking.canOpenURL(checkAddress(url, ALLOWED_SCHEMES));
    } catch {
      return false;
    }
  },

  async openInApp(url, { toolbar, controls }) {
    await openBrowserAsync(checkAddress(url, WEB_SCHEMES), {
      toolbarColor: toolbar,
      controlsColor: controls,
      enableBarCollapsing: true,
      showTitle: true,
    });
  },

  async getLaunchLink() {
    if (isNamed && Platform.OS === 'ios') return null;
    isNamed = true;
    // `take` is awaited before the system is asked, so a link already spent gives null even though
    // `getInitialURL` might still name it.
    return (await spentLink.take()) ? null : Linking.getInitialURL();
  },

  onLink: (listener) => Linking.addEventListener('url', ({ url }) => listener(url)),
};
