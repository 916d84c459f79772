import { useFonts } from 'expo-font';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';

import { layoutDirection } from '@/platform/layoutDirection';
import { system } from '@/platform/system';
import { TwoFactorModal } from '@/screens/security/TwoFactorModal';
import { ActionSheetProvider } from '@/ui/ActionSheet';
import { iconFont } from '@/ui/CustomIcon';
import { DialogHost } from '@/ui/DialogHost';
import { Toast } from '@/ui/Toast';

import { CrashBoundary } from './CrashBoundary';
import { DimensionsContext } from '@/theme/dimensions';
import { InAppNotification } from './InAppNotification';
import { RootNavigator } from './navigation/RootNavigator';
import { store, watch } from '@/store';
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

  // Without icons the screens still work; with them from the first picture on, nothing jumps.
  if (!iconsLoaded && !iconsFailed) return null;

  return (
    <GestureHandlerRootView style={{ flex: 1 }} {...layoutDirection.rootProps}>
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        <Provider store={store}>
          <ThemeContext.Provider value={theme.context}>
            <DimensionsContext.Provider value={dimensions}>
              <CrashBoundary onCrash={system.hideSplash}>
                <ActionSheetProvider>
                  <Screens />
                  <InAppNotification />
                  <TwoFactorModal />
                  <Toast />
                  <DialogHost />
                </ActionSheetProvider>
              </CrashBoundary>
            </DimensionsContext.Provider>
          </ThemeContext.Provider>
        </Provider>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}

/** In development the address path "/gallery" shows the shared controls in place of the app. */
function Screens() {
  if (__DEV__ && globalThis.location?.pathname === '/gallery') {
    const { GalleryView } = require('@/ui/gallery/GalleryView');
    return <GalleryView />;
  }
  return <RootNavigator />;
}
