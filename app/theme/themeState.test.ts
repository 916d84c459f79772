import { Appearance } from 'react-native';

import { getTheme, newThemeState, subscribeTheme, unsubscribeTheme } from './themeState';

const system = (scheme: string | null) =>
  jest.spyOn(Appearance, 'getColorScheme').mockReturnValue(scheme as never);

test.each([
  ['automatic', 'black', 'dark', 'black'],
  ['automatic', 'dark', 'dark', 'dark'],
  ['automatic', 'black', 'light', 'light'],
  ['automatic', 'black', null, 'light'],
  ['dark', 'dark', 'light', 'dark'],
  ['light', 'black', 'dark', 'light'],
] as const)(
  '"%s" at level "%s" in a system set to %s is drawn %s',
  (currentTheme, darkLevel, scheme, theme) => {
    system(scheme);
    expect(getTheme({ currentTheme, darkLevel })).toBe(theme);
  },
);

test('no stored choice leaves the preferences as they are', () => {
  system('dark');
  const state = { themePreferences: { currentTheme: 'automatic', darkLevel: 'dark' } } as const;
  expect(newThemeState(state, null)).toEqual({ ...state, theme: 'dark' });
});

test('the system is followed by one listener, and only while the theme is automatic', () => {
  const remove = jest.fn();
  const listen = jest.spyOn(Appearance, 'addChangeListener').mockReturnValue({ remove } as never);
  subscribeTheme({ currentTheme: 'automatic', darkLevel: 'black' }, jest.fn());
  subscribeTheme({ currentTheme: 'automatic', darkLevel: 'dark' }, jest.fn());
  expect(listen).toHaveBeenCalledTimes(1);
  expect(remove).not.toHaveBeenCalled();

  subscribeTheme({ currentTheme: 'light', darkLevel: 'dark' }, jest.fn());
  expect(remove).toHaveBeenCalledTimes(1);
  unsubscribeTheme();
});
