import { useFonts } from 'expo-font';
import type { ReactNode } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';

import { layoutDirection } from '@/platform/layoutDirection';
import { system } from '@/platform/system';
import { ChangePasscodeModal } from '@/screens/security/ChangePasscodeModal';
import { ScreenLockModal } from '@/screens/security/ScreenLockModal';
import { TwoFactorModal } from '@/screens/security/TwoFactorModal';
import { ActionSheetProvider } from '@/ui/ActionSheet';
import { iconFont } from '@/ui/CustomIcon';
import { DialogHost } from '@/ui/DialogHost';
import { Concealable } from '@/ui/overlay';
import { Toast } from '@/ui/Toast';

import { CrashBoundary } from './CrashBoundary';
import { DimensionsContext } from '@/theme/dimensions';
import { InAppNotification } from './InAppNotification';
import { RootNavigator } from './navigation/RootNavigator';
import { store, useAppSelector, watch } from '@/store';
import { ThemeContext } from '@/theme';
import { useAppTheme } from './useAppTheme';
import { useStartUp } from './useStartUp';
import { useWindowMetrics } from './useWindowMetrics';
import { rootWatcher } from './watchers';

// Before the first screen mounts, and so before anything is dispatched.
watch(rootWatcher);

export function RootApp() {
  const theme = useAppTheme();
  const dimensions = useWindowMetrics();
  const [iconsLoaded, iconsFailed] = useFonts(iconFont);
  useStartUp(theme.restored);

  return (
    <GestureHandlerRootView style={{ flex: 1 }} {...layoutDirection.rootProps}>
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        <Provider store={store}>
          <ThemeContext.Provider value={theme.context}>
            <DimensionsContext.Provider value={dimensions}>
              <CrashBoundary onCrash={system.hideSplash}>
                {/* Without icons the screens still work; with them from the first picture on, nothing jumps. */}
                {iconsLoaded || iconsFailed ? (
                  <Lockable>
                    <ActionSheetProvider>
                      <Screens />
                      <InAppNotification />
                      <TwoFactorModal />
                      <Toast />
                      <DialogHost />
                    </ActionSheetProvider>
                  </Lockable>
                ) : null}
                {/* From the start: the lock is asked for before the first screen. */}
                <ScreenLockModal />
                <ChangePasscodeModal />
              </CrashBoundary>
            </DimensionsContext.Provider>
          </ThemeContext.Provider>
        </Provider>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}

/** While the lock waits for the user, there is nothing of the app to be seen or reached. */
function Lockable({ children }: { children: ReactNode }) {
  const isOpen = useAppSelector(({ login }) => login.isLocalAuthenticated);
  return <Concealable isConcealed={!isOpen}>{children}</Concealable>;
}

/** In development the address path "/gallery" shows the shared controls in place of the app. */
function Screens() {
  if (__DEV__ && globalThis.location?.pathname === '/gallery') {
    const { GalleryView } = require('@/ui/gallery/GalleryView');
    return <GalleryView />;
  }
  return <RootNavigator />;
}
