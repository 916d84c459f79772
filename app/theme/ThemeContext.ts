import { createContext, useContext } from 'react';

import { themes, type ThemeName } from './colors';

export type ThemePreferences = {
  currentTheme: 'automatic' | 'light' | 'dark';
  darkLevel: 'dark' | 'black';
};

export type ThemeContextValue = {
  theme: ThemeName;
  themePreferences?: ThemePreferences;
  /** Takes a change to the preferences and applies it; storing it is the caller's. */
  setTheme?: (change?: Partial<ThemePreferences> | null) => void;
};

export const ThemeContext = createContext<ThemeContextValue>({ theme: 'light' });

export const useTheme = () => useContext(ThemeContext);

/** The colours of the current theme. */
export const useColors = () => themes[useTheme().theme];
