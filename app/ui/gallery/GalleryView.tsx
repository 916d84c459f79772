/*
 * Shows the specimens under one theme or under all three next to each other, depending on the
 * window's width. Each column gets a theme context of its own, a copy of the root's with another
 * theme name, so the controls inside need no knowledge of the gallery. The buttons on top pick the
 * theme for the narrow layout and hand the same choice to the app and its stored preferences.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { PreferenceStore } from '@/lib/preferenceStore';
import { THEME_PREFERENCES_KEY } from '@/lib/storageKeys';
import { ThemeContext, type ThemeName, type ThemePreferences, useColors, useTheme } from '@/theme';
import { useDimensions } from '@/theme/dimensions';

import { Button } from '../Button';
import { ThemedStatusBar } from '../ThemedStatusBar';
import { Specimens } from './Specimens';

/**
 * Black is no current theme of its own but the dark one at another level.
 */
const THEMES: Record<ThemeName, ThemePreferences> = {
  light: { currentTheme: 'light', darkLevel: 'dark' },
  dark: { currentTheme: 'dark', darkLevel: 'dark' },
  black: { currentTheme: 'dark', darkLevel: 'black' },
};
/**
 * The order of the keys is the order of both buttons and columns.
 */
const names = Object.keys(THEMES) as ThemeName[];
/**
 * At 1100 all three columns show, at 1099 only the chosen one.
 */
const SIDE_BY_SIDE = 1100;

/** For development: every shared control in its states, in all themes. */
export function GalleryView() {
  const { width } = useDimensions();
  const root = useTheme();
  const [chosen, setChosen] = useState(root.theme);

  // Dialogs and toasts are drawn by the app's root and take its theme. The choice holds for the app too.
  const choose = (name: ThemeName) => {
    setChosen(name);
    root.setTheme?.(THEMES[name]);
    PreferenceStore.setMapAsync(THEME_PREFERENCES_KEY, THEMES[name]);
  };

  return (
    <View style={styles.page}>
      <ThemedStatusBar />
      <View style={styles.switches}>
        {names.map((name) => (
          <Button
            key={name}
            title={name}
            type={name === chosen ? 'primary' : 'secondary'}
            onPress={() => choose(name)}
            style={styles.switch}
            testID={`gallery-${name}`}
          />
        ))}
      </View>
      <View style={styles.columns}>
        {(width >= SIDE_BY_SIDE ? names : [chosen]).map((theme) => (
          <ThemeContext.Provider key={theme} value={{ ...root, theme }}>
            <Column />
          </ThemeContext.Provider>
        ))}
      </View>
    </View>
  );
}

/**
 * A component of its own, because useColors must run below the provider to get the column's theme
 * and not the root's.
 */
function Column() {
  const { auxiliaryBackground } = useColors();
  return (
    <ScrollView style={{ backgroundColor: auxiliaryBackground }}>
      <Specimens />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  switches: { flexDirection: 'row', gap: 8, padding: 8 },
  switch: { flex: 1, marginBottom: 0 },
  columns: { flex: 1, flexDirection: 'row' },
});
