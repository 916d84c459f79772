import { PreferenceStore } from '@/lib/preferenceStore';
import { DEFAULT_BROWSER_KEY } from '@/lib/storageKeys';
import { links } from '@/platform/links';

import { themes, type ThemeName } from '@/theme';

/** The address that makes the chosen browser open the page. */
export function browserURL(url: string, browser: string): string {
  switch (browser) {
    case 'googlechrome':
      return url.replace(/^http(s?):/i, (_scheme, secure: string) => `googlechrome${secure.toLowerCase()}:`);
    case 'firefox':
    case 'brave':
      return `${browser}://open-url?url=${url}`;
    default:
      return url;
  }
}

async function openAsPreferred(url: string, theme: ThemeName) {
  // A browser has a tab for every choice, and opens it only while it handles the press: there nothing is waited for.
  if (!links.openInApp) return links.open(url);
  const browser = await PreferenceStore.getStringAsync(DEFAULT_BROWSER_KEY);
  // Mail addresses and phone numbers are no browser's business.
  if (!browser || !/^https?:/i.test(url)) return links.open(url);
  if (browser === 'inApp') {
    const { headerBackground, headerTintColor } = themes[theme];
    return links.openInApp(url, { toolbar: headerBackground, controls: headerTintColor });
  }
  return links.open(browserURL(url, browser.replace(':', '')));
}

/** Opens a link where the user wants links opened, or else wherever the system does. Never fails. */
export async function openLink(url: string, theme: ThemeName = 'light'): Promise<void> {
  try {
    await openAsPreferred(url, theme);
  } catch {
    await links.open(url).catch(() => {});
  }
}
