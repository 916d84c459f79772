import { NavigationContainer } from '@react-navigation/native';
import type { ReactNode } from 'react';

import { setCurrentScreen } from '@/lib/log';
import { NavigationService, navigationRef, routeNameRef } from '@/navigation/NavigationService';
import { browserHistory } from '@/platform/browserHistory';
import { layoutDirection } from '@/platform/layoutDirection';
import { store } from '@/store';
import { setRoomInFront } from '@/store/actions/room';
import { useTheme } from '@/theme';

import { countSteps, getActiveRouteName } from './activeRoute';
import { findRoomInFront } from './roomInFront';
import { navigationTheme } from './screenOptions';
import { markScreenChange } from './screenPresses';
import { SteadyScreens } from './SteadyScreens';

const followBrowser = browserHistory.follow({
  count: () =>
    navigationRef.isReady() && navigationRef.canGoBack() ? countSteps(navigationRef.getRootState()) : 0,
  goBack: NavigationService.back,
});

function reportScreen() {
  markScreenChange();
  followBrowser();
  const state = navigationRef.getRootState();
  store.dispatch(setRoomInFront(findRoomInFront(state)));
  const name = getActiveRouteName(state);
  if (name && name !== routeNameRef.current) setCurrentScreen(name);
  routeNameRef.current = name;
}

/** The one place in which a window's navigators live. */
export function AppNavigation({ children }: { children: ReactNode }) {
  const { theme } = useTheme();
  return (
    <NavigationContainer
      ref={navigationRef}
      theme={navigationTheme(theme)}
      direction={layoutDirection.isRTL() ? 'rtl' : 'ltr'}
      documentTitle={{ enabled: false }}
      // Screens of one tab open those of another by name.
      navigationInChildEnabled
      onReady={reportScreen}
      onStateChange={reportScreen}
    >
      <SteadyScreens>{children}</SteadyScreens>
    </NavigationContainer>
  );
}
