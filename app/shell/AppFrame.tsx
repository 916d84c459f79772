import { useFonts } from 'expo-font';
import { type ReactNode, useEffect } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';

import { useLanguage } from '@/i18n';
import { hush } from '@/platform/announce';
import { layoutDirection } from '@/platform/layoutDirection';
import { system } from '@/platform/system';
import { ChangePasscodeModal } from '@/screens/security/ChangePasscodeModal';
import { ScreenLockModal } from '@/screens/security/ScreenLockModal';
import { TwoFactorModal } from '@/screens/security/TwoFactorModal';
import { store, useAppSelector } from '@/store';
import { isLocked } from '@/store/selectors';
import { ThemeContext } from '@/theme';
import { DimensionsContext } from '@/theme/dimensions';
import { ActionSheetProvider } from '@/ui/ActionSheet';
import { iconFont } from '@/ui/CustomIcon';
import { DialogHost } from '@/ui/DialogHost';
import { Concealable } from '@/ui/overlay';
import { Toast } from '@/ui/Toast';

import { CrashBoundary } from './CrashBoundary';
import type { useAppTheme } from './useAppTheme';
import { useWindowMetrics } from './useWindowMetrics';

type Props = { theme: ReturnType<typeof useAppTheme>['context']; children: ReactNode };

/** What stands around the screens of the app, and around those of the share window. */
export function AppFrame({ theme, children }: Props) {
  const dimensions = useWindowMetrics();
  const [iconsLoaded, iconsFailed] = useFonts(iconFont);
  const language = useLanguage();
  // The table behind "English" is Chinese.
  useEffect(() => system.setPageLanguage(language === 'en' ? 'zh-CN' : language), [language]);
  return (
    <GestureHandlerRootView style={{ flex: 1 }} {...layoutDirection.rootProps}>
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        <Provider store={store}>
          <ThemeContext.Provider value={theme}>
            <DimensionsContext.Provider value={dimensions}>
              <CrashBoundary onCrash={system.hideSplash}>
                {/* Without icons the screens still work; with them from the first picture on, nothing jumps. */}
                {iconsLoaded || iconsFailed ? (
                  <Lockable>
                    <ActionSheetProvider>
                      {children}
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
  const isConcealed = useAppSelector(isLocked);
  useEffect(() => {
    if (isConcealed) hush();
  }, [isConcealed]);
  return <Concealable isConcealed={isConcealed}>{children}</Concealable>;
}
