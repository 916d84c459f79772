import { useState } from 'react';

import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { WebPage } from '@/platform/webPage';
import { useDrawerButton } from '@/screens/shared/useDrawerButton';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { Notice } from '@/ui/Notice';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { administrationPage, loginScript } from './administration';

/** The server's own pages for those who run it, logged in as the user. */
export function AdminPanelView({ navigation }: ScreenProps<'AdminPanelView'>) {
  const server = useAppSelector((state) => state.server.server);
  const { token = '' } = useAppSelector(getUserSelector);
  const [hasFailed, setFailed] = useState(false);
  useDrawerButton(navigation);

  if (!server || !WebPage) return null;
  return (
    <ThemedSafeAreaView>
      <ThemedStatusBar />
      {hasFailed ? (
        <Notice
          icon="warning"
          title={i18n.t('Network_failed')}
          action={i18n.t('Try_again')}
          onPress={() => setFailed(false)}
        />
      ) : (
        <WebPage
          url={administrationPage(server)}
          scriptFor={(address) => loginScript(server, token, address)}
          onFailure={() => setFailed(true)}
        />
      )}
    </ThemedSafeAreaView>
  );
}
