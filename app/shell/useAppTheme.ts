import { useCallback, useEffect, useMemo, useState } from 'react';

import { onTableSaved } from '@/lib/hotReload';
import { PreferenceStore } from '@/lib/preferenceStore';
import { THEME_PREFERENCES_KEY } from '@/lib/storageKeys';
import { initialThemeState, newThemeState, subscribeTheme, type ThemePreferences } from '@/theme';

/** Holds the theme of the whole app; `restored` tells that the stored choice has been applied. */
export function useAppTheme() {
  const [state, setState] = useState(initialThemeState);
  const [restored, setRestored] = useState(false);

  const setTheme = useCallback((change?: Partial<ThemePreferences> | null) => {
    setState((current) => newThemeState(current, change));
  }, []);

  useEffect(() => {
    PreferenceStore.getMapAsync<Partial<ThemePreferences>>(THEME_PREFERENCES_KEY).then((stored) => {
      setTheme(stored);
      setRestored(true);
    });
  }, [setTheme]);

  useEffect(() => subscribeTheme(state.themePreferences, setTheme), [state, setTheme]);
  // Whatever shows texts or colours follows the theme.
  useEffect(() => onTableSaved(() => setTheme()), [setTheme]);

  const context = useMemo(() => ({ ...state, setTheme }), [state, setTheme]);
  return { context, restored };
}
