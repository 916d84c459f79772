/*
 * Offers radio rows for the theme and for the dark level, both drawn by the same `row` function.
 * Tapping a row that isn't chosen logs the change, applies it through the theme context and saves
 * it on the device.
 */
import { Fragment } from 'react';

import type { TextKey } from '@/i18n';
import { events, logError, logEvent } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { THEME_PREFERENCES_KEY } from '@/lib/storageKeys';
import { device } from '@/platform/device';
import { type ThemePreferences, useTheme } from '@/theme';
import * as List from '@/ui/List';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/**
 * Each `change` holds exactly one field, because `row` looks at the first entry only.
 */
type Choice = { label: TextKey; change: Partial<ThemePreferences> };

const THEMES: Choice[] = [
  { label: 'Automatic', change: { currentTheme: 'automatic' } },
  { label: 'Light', change: { currentTheme: 'light' } },
  { label: 'Dark', change: { currentTheme: 'dark' } },
];
const DARK_LEVELS: Choice[] = [
  { label: 'Black', change: { darkLevel: 'black' } },
  { label: 'Dark', change: { darkLevel: 'dark' } },
];

function report({ currentTheme, darkLevel }: Partial<ThemePreferences>) {
  if (currentTheme) logEvent(events.THEME_SET_THEME_GROUP, { theme_group: currentTheme });
  if (darkLevel) logEvent(events.THEME_SET_DARK_LEVEL, { dark_level: darkLevel });
}

/** Chooses the colours of the app on this device. */
export function ThemeView() {
  const { themePreferences, setTheme } = useTheme();
  // Automatic is offered only where the device can tell the app its system theme.
  const themes = THEMES.filter(
    ({ change }) => change.currentTheme !== 'automatic' || device.supportSystemTheme(),
  );

  const row = ({ label, change }: Choice) => {
    // For `{ darkLevel: 'black' }` the field is 'darkLevel' and the value 'black'. The value also
    // serves as the row's key and test id.
    const [[field, value]] = Object.entries(change) as [[keyof ThemePreferences, string]];
    const isChosen = themePreferences?.[field] === value;
    const choose = () => {
      if (isChosen) return;
      report(change);
      setTheme?.(change);
      // The preferences are saved as a whole, so the change is merged in first: with dark and
      // black stored, choosing light saves light and black. A failed write is only logged, and the
      // theme has been applied by then.
      PreferenceStore.setMapAsync(THEME_PREFERENCES_KEY, { ...themePreferences, ...change }).catch(logError);
    };
    return (
      <Fragment key={value}>
        <List.Item
          title={label}
          onPress={choose}
          choice={{ role: 'radio', checked: isChosen }}
          testID={`theme-view-${value}`}
        />
        <List.Separator />
      </Fragment>
    );
  };

  return (
    <ThemedSafeAreaView testID="theme-view">
      <ThemedStatusBar />
      <List.Container>
        <List.Section title="Theme">
          <List.Separator />
          {themes.map(row)}
        </List.Section>
        <List.Section title="Dark_level">
          <List.Separator />
          {DARK_LEVELS.map(row)}
        </List.Section>
      </List.Container>
    </ThemedSafeAreaView>
  );
}
