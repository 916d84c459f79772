/*
 * Turns the preferences and the system's light or dark scheme into the name of one palette, and
 * gives the native window its colours. The first state and later changes both go through
 * newThemeState, so that the theme is derived from the preferences and can't drift from them. A
 * subscription is bound to the preferences it was given.
 */
import { Appearance } from 'react-native';

import { device } from '@/platform/device';
import { system } from '@/platform/system';

import { themes, type ThemeName } from './colors';
import type { ThemePreferences } from './ThemeContext';

export type ThemeState = { themePreferences: ThemePreferences; theme: ThemeName };

export function defaultTheme(): 'light' | 'dark' {
  // Whatever is not 'dark', null included, counts as light.
  return Appearance.getColorScheme() === 'dark' ? 'dark' : 'light';
}

export function getTheme({ currentTheme, darkLevel }: ThemePreferences): ThemeName {
  const scheme = currentTheme === 'automatic' ? defaultTheme() : currentTheme;
  // The level matters to a dark scheme alone: 'automatic' with 'black' gives black in a dark
  // system and light in a light one.
  return scheme === 'dark' ? darkLevel : 'light';
}

export function initialThemeState(): ThemeState {
  return newThemeState(
    {
      themePreferences: {
        currentTheme: device.supportSystemTheme() ? 'automatic' : 'light',
        darkLevel: 'black',
      },
    },
    null,
  );
}

export function newThemeState(
  state: Pick<ThemeState, 'themePreferences'>,
  change?: Partial<ThemePreferences> | null,
): ThemeState {
  // The change is spread last and so wins; null or undefined leaves the preferences as they were.
  const themePreferences = { ...state.themePreferences, ...change };
  return { themePreferences, theme: getTheme(themePreferences) };
}

/** Follows the system's scheme while the preferences say so, and colours the window around the app. The answer ends it. */
export function subscribeTheme(preferences: ThemePreferences, setTheme: () => void): () => void {
  const isFollowing = preferences.currentTheme === 'automatic';
  const listener = isFollowing ? Appearance.addChangeListener(() => setTheme()) : undefined;
  setNativeTheme(preferences);
  return () => listener?.remove();
}

export function setNativeTheme(preferences: ThemePreferences) {
  const theme = getTheme(preferences);
  const { backgroundColor, navbarBackground } = themes[theme];
  system.setWindowColors({
    background: backgroundColor,
    navigationBar: navbarBackground,
    lightBar: theme === 'light',
    scheme: preferences.currentTheme,
  });
}
