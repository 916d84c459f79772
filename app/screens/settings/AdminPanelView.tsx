/*
 * Shows the administration page of the current server in a WebPage, with a login script made from
 * the server, the user's token and the address asked about. A failure puts a retry button in its
 * place; pressing that clears the flag, which mounts a new WebPage and so starts over.
 */
import { useState } from 'react';

import type { ScreenProps } from '@/navigation/types';
import { WebPage } from '@/platform/webPage';
import { useDrawerButton } from '@/screens/shared/useDrawerButton';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { TryAgain } from '@/ui/TryAgain';

import { administrationPage, loginScript } from './administration';

/** The server's own pages for those who run it, logged in as the user. */
export function AdminPanelView({ navigation }: ScreenProps<'AdminPanelView'>) {
  const server = useAppSelector((state) => state.server.server);
  const { token = '' } = useAppSelector(getUserSelector);
  const [hasFailed, setFailed] = useState(false);
  useDrawerButton(navigation);

  // WebPage is tested as a value, since it may be missing. The return stands after the hooks,
  // which must run in the same order at each render.
  if (!server || !WebPage) return null;
  return (
    <ThemedSafeAreaView>
      <ThemedStatusBar />
      {hasFailed ? (
        <TryAgain onPress={() => setFailed(false)} />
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
