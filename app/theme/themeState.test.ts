/*
 * Checks how the preferences and the system's scheme, faked through a spy on Appearance, lead to
 * the name of a theme, and that a listener to the system comes and goes with its own subscription.
 */
import { Appearance } from 'react-native';

import { getTheme, newThemeState, subscribeTheme } from './themeState';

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
  // Spreading null adds nothing, so both preferences survive, while the theme is worked out anew
  // from the faked dark scheme.
  expect(newThemeState(state, null)).toEqual({ ...state, theme: 'dark' });
});

test('the system is followed only while the theme is automatic, by each window for itself', () => {
  const followers = new Set<unknown>();
  jest.spyOn(Appearance, 'addChangeListener').mockImplementation((listener) => {
    followers.add(listener);
    return { remove: () => followers.delete(listener) } as never;
  });
  subscribeTheme({ currentTheme: 'light', darkLevel: 'dark' }, jest.fn());
  expect(followers.size).toBe(0);
  const leaveFormer = subscribeTheme({ currentTheme: 'automatic', darkLevel: 'black' }, jest.fn());
  const leave = subscribeTheme({ currentTheme: 'automatic', darkLevel: 'dark' }, jest.fn());
  // The two subscriptions overlap, as when one window leaves while another stays: ending the older
  // one must take away its own listener and keep the other's.
  leaveFormer();
  expect(followers.size).toBe(1);
  leave();
  expect(followers.size).toBe(0);
});
