import { AppFrame } from './AppFrame';
import { InAppNotification } from './InAppNotification';
import { RootNavigator } from './navigation/RootNavigator';
import { useAppTheme } from './useAppTheme';
import { useStartUp } from './useStartUp';

export function RootApp() {
  const theme = useAppTheme();
  useStartUp(theme.restored);
  return (
    <AppFrame theme={theme.context}>
      <Screens />
      <InAppNotification />
    </AppFrame>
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
