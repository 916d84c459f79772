import { NavigationContainer, type NavigationContainerRef } from '@react-navigation/native';
import { type ReactNode, useLayoutEffect, useRef } from 'react';

import { setCurrentScreen } from '@/lib/log';
import { NavigationService, navigationRef, routeNameRef } from '@/navigation/NavigationService';
import type { Routes } from '@/navigation/types';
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

/**
 * Makes the container the one that the app navigates in. A phone's system may draw the app anew, and the new screens come before
 * the old ones go: these take away only what is their own.
 */
function useNavigationRef() {
  const container = useRef<NavigationContainerRef<Routes>>(null);
  useLayoutEffect(() => {
    const own = container.current;
    navigationRef.current = own;
    return () => {
      if (navigationRef.current === own) navigationRef.current = null;
    };
  }, []);
  return container;
}

/** The one place in which a window's navigators live. */
export function AppNavigation({ children }: { children: ReactNode }) {
  const { theme } = useTheme();
  const container = useNavigationRef();
  return (
    <NavigationContainer
      ref={container}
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
