import { useLayoutEffect } from 'react';

import type { ScreenProps } from '@/navigation/types';
import { WebPage } from '@/platform/webPage';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import * as HeaderButton from '@/ui/HeaderButton';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { administrationPage, loginScript } from './administration';

/** The server's own pages for those who run it, logged in as the user. */
export function AdminPanelView({ navigation }: ScreenProps<'AdminPanelView'>) {
  const server = useAppSelector((state) => state.server.server);
  const { token = '' } = useAppSelector(getUserSelector);
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);

  useLayoutEffect(() => {
    if (isMasterDetail) return;
    // The stack stands in the drawer, whose actions its own type doesn't list.
    const drawer = navigation as unknown as { toggleDrawer(): void };
    navigation.setOptions({ headerLeft: () => <HeaderButton.Drawer navigation={drawer} /> });
  }, [navigation, isMasterDetail]);

  if (!server || !WebPage) return null;
  return (
    <ThemedSafeAreaView>
      <ThemedStatusBar />
      <WebPage
        url={administrationPage(server)}
        scriptFor={(address) => loginScript(server, token, address)}
      />
    </ThemedSafeAreaView>
  );
}
